/** How the shop's own settings stand: what new members get, what is sent by itself, plans to fill a card, opening hours, the voice. */
import { couponValueText } from '../../../../src/shared/coupon'
import { voiceSettings } from '../../../back-office/voice-settings/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { startOf } from '../../../core/town-time'
import { type RechargePlan, rechargePlans } from '../../../loyalty/recharge-plans/tables'
import { couponValue } from '../../../promotion/coupons/record'
import { asItIs, faultOf } from '../../../promotion/newcomers'
import { type Welcome, welcomes } from '../../../promotion/newcomers/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { byCruise, effectsOf } from '../../autopilot/ai-notices'
import { type CruiseRule, cruiseRules, cruises, type RuleKind } from '../../autopilot/tables'
import { money } from '../../records/measure'
import { namedIn } from '../../records/named'
import { source } from '../../records/source'
import { lately } from '../../records/when'
import type { Whose } from './whose'

const termsOf = (least: number, days?: number | null) => `${least ? `满${money(least)}才能用` : '多少钱都能用，没有门槛'}，${days ? `领了${days}天内有效` : '一直有效'}`

function tellGift(gift: Welcome, fault?: string): string {
  if (!gift.enabled) return '现在什么也不送，“新人券”没有打开'
  const worth = couponValueText({ discount_type: gift.kind, discount_value: couponValue(gift) }).replace(/^¥(.*)/, '$1元')
  const besides = [gift.balance && `，另送${money(gift.balance)}零钱`, gift.points && `，另送${gift.points}积分`].filter(Boolean).join('')
  return `${fault ?? `入会就送一张${worth}券`}${besides}`
}

export function welcome({ store, shop }: Whose) {
  return source<Welcome>('welcome', {
    called: '新会员的见面礼', unit: '份', isThing: true,
    said: /见面礼|入会礼|新人[礼券]|(?:新会员|新人|新客|入会|新进来|新来)[^，]{0,8}(?:送|给|礼|优惠|有什么好处)/,
    rows: () => store.all(welcomes, { shopId: shop.id }).map(gift => asItIs(store, gift)),
    call: () => '新人券',
    whole: gift => gift.enabled ? `${tellGift(gift, faultOf(store, gift))}，${termsOf(gift.minSpend, gift.validDays)}` : tellGift(gift),
    off: gift => gift.enabled ? faultOf(store, gift) : '没有打开，所以没人收到。在商户中心点“新人券”打开', note: '要改，在商户中心点“新人券”。',
  })
}

/** When each rule writes. */
const rules: Record<RuleKind, [said: RegExp, called: string, when: (trigger: Record<string, unknown>) => string]> = {
  birthday: [/生日/, '生日关怀', ({ days_before_birthday: days }) => `在生日前${String(days)}天自动发`],
  lost_warning: [/流失|挽回|没来/, '流失挽回', ({ lost_days: days }) => `${String(days)}天没来的自动发`],
  sleep_wake: [/没来|不来|沉睡|唤醒/, '唤醒没来的客人', ({ sleep_days: days }) => `${String(days)}天没来的自动发`],
  repurchase: [/复购|常来|来[^，]{0,3}次/, '复购奖励', ({ min_visits: visits }) => `来满${String(visits)}次自动发`],
  new_customer: [/新客|新会员/, '新客欢迎', () => '新会员入会后自动发'],
  amount_reward: [/满额|消费满|花[满到]|满[^，]{1,4}送/, '满额奖励', ({ min_amount: sum }) => `消费满${String(sum)}元自动发`],
  festival: [/节日|过节|祝福/, '节日祝福', ({ event }) => `${String(event)}前一天自动发`],
}

export function sendingRules({ store, shop: { id: shopId } }: Whose, question: string) {
  const isOn = ({ enabled }: CruiseRule) => enabled && store.has(cruises, { shopId, enabled: true })
  // Who stayed away half a year is given up, not asleep.
  const other: RuleKind = question.includes('半年') ? 'sleep_wake' : 'lost_warning'
  const isNamed = Object.values(rules).some(([said]) => said.test(question))
  return source<CruiseRule>('rules', {
    called: '自动发的规则', unit: '条', isThing: true, said: isNamed ? /自动|规则|券|礼|奖励|[送发]/ : /自动|(?:\d+条)?(?:巡航的?)?规则/, rows: () => store.all(cruiseRules, { shopId }), call: ({ kind }) => rules[kind][1],
    named(text) {
      const found = store.all(cruiseRules, { shopId }).filter(({ kind }) => !text.includes('没来') || kind !== other).map(rule => ({ rule, match: rules[rule.kind][0].exec(text) })).find(({ match }) => match)
      return found ? [{ rows: [found.rule], called: found.match![0], at: found.match!.index }] : []
    },
    whole: rule => `${isOn(rule) ? '' : '现在不会自动发，打开以后：'}${rules[rule.kind][2](rule.trigger ?? {})}，${rule.action?.action_type === 'send_coupon'
      ? `送的是${String(rule.action.coupon_amount)}元券，${termsOf(Number(rule.action.min_amount ?? 0) * 100, rule.action.valid_days as number)}`
      : `只发一句话，不送券：“${String(rule.action?.content)}”`}`,
    off: rule => isOn(rule) ? undefined : `${rule.enabled ? '发不出去，因为“自动巡航”关着' : '停用了，所以没有发'}。在“生意Marrowind”里点“自动巡航”旁边的“设置”打开`, note: '要改，在“生意Marrowind”里点“自动巡航”旁边的“设置”。',
  })
}

/** Whether any of them writes at all, and what it wrote lately. */
export function cruise({ store, shop: { id: shopId } }: Whose) {
  const brought = () => { const { letters, used, revenue } = effectsOf(store, shopId, startOf(lately(30).from), byCruise); return `近30天发出${letters}封站内信，附的券用掉${used}张，收款${money(revenue)}` }
  return source<boolean>('cruise', {
    called: '自动巡航', unit: '', isThing: true, said: /(?:自动)?巡航|自动驾驶/, rows: () => [store.has(cruises, { shopId, enabled: true })], call: () => '自动巡航',
    whole: isOn => `${isOn ? '开着' : '关着'}，${brought()}`,
    off: isOn => isOn ? undefined : '关着，什么都不发。在“生意Marrowind”里点“自动巡航”旁边的“设置”打开', note: '要改，在“生意Marrowind”里点“自动巡航”旁边的“设置”。',
  })
}

/** "充五百送一百五那个" */
const FILLED = new RegExp(`(充|(?<!充.*)送)(${NUMBER})[元块]?(?:钱)?(?:送${NUMBER}[元块]?)?`)

export function plansToFill({ store, shop: { id: shopId } }: Whose) {
  const all = () => store.all(rechargePlans, { shopId }, { order: '-sortOrder' })
  return source<RechargePlan>('plans', {
    called: '充值方案', unit: '个种档', isThing: true, said: /充值?(?:方案|活动|[^，]{0,6}档)?|充.{0,4}送|方案|活动|那?[档个]/, rows: all, call: ({ name }) => name, named(text) {
      const filled = FILLED.exec(text)
      const rows = filled ? all().filter(({ paid, gift }) => (filled[1] === '充' ? paid : gift) === numberOf(filled[2]) * 100) : []
      return rows.length ? [{ rows, called: filled![0], at: filled!.index }] : namedIn(text, all(), ({ name }) => name)
    },
    facts: [{
      said: /停用|[开停关][着了]|还在|还有|能[选充]|选[不得]|在用|充|付|送/,
      of: ({ name, enabled, paid, gift }) => `${enabled ? '开着' : '停着'}${/\d/.test(name) ? '' : `，付${money(paid)}送${money(gift)}`}`,
    }],
    off: ({ enabled }) => enabled ? undefined : '停用了，客人看不到。在商户中心点“充值方案”，找到它点“启用”',
  })
}

/** What stands on the shop's page, told whole. */
export function profile({ shop }: Whose) {
  const whole = ({ name, address, phone, hours, intro }: Shop) => [
    name, hours ? `${hours.replace('-', '开门，')}关门，每天一样` : '没有写营业时间', address ? `地址是${address}` : '还没有写地址', phone ? `电话是${phone}` : '还没有写电话', `简介写着“${intro}”`,
  ].join('，')
  return source<Shop>('profile', {
    called: '店铺资料', each: '店铺资料，多少人关注、看过', unit: '', isThing: true, rows: () => [shop], call: () => '', whole, note: '要改，在商户中心点“店铺设置”。',
    said: /营业(?:时间|到)|[开关]门|打烊|地址|店名|客服电话|(?:本|[我咱]们?|小)?的?店[里铺]?(?=叫|名|在|的?电话|的?简介|写)|简介/,
    details: ({ viewCount, followCount, likeCount }) => `页面一共被看过${viewCount}次，${followCount}人关注，${likeCount}人点赞`,
  })
}

export function voice({ store, shop: { id: shopId } }: Whose, question: string) {
  // A shop that has settled nothing yet has the usual values.
  const usual = { enabled: true, volume: 80, quietFrom: '', quietTo: '' }
  return source<typeof usual>('voice', {
    called: '语音播报', unit: '', isThing: true, said: /(?:收款)?播报|免打扰|语音|声音|响/, rows: () => [store.first(voiceSettings, { shopId }) ?? usual], call: () => '语音播报',
    whole: ({ enabled, quietFrom, quietTo, volume }) => `${enabled ? '开着' : '关着'}，音量${volume}%，${quietFrom === quietTo ? '没有设免打扰的时段，全天都会报' : `${quietFrom}到${quietTo}不出声`}`,
    off({ enabled, quietFrom, quietTo }) {
      if (!enabled) return '关着。在商户中心点“收款播报”打开'
      return quietFrom !== quietTo && /[晚夜早]/.test(question) ? `${quietFrom}到${quietTo}不出声，是你设的免打扰时段` : undefined
    },
    note: '要改，在商户中心点“收款播报”。',
  })
}
