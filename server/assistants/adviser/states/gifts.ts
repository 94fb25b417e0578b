/** What customers get by themselves: for joining, on their birthday, when they stay away. */
import { couponValueText } from '../../../../src/shared/coupon'
import { dayAfter, dayOf } from '../../../core/town-time'
import { couponValue } from '../../../promotion/coupons/record'
import { welcomes } from '../../../promotion/newcomers/tables'
import { type CruiseRule, cruiseRules, cruises, type RuleKind } from '../../autopilot/tables'
import { money } from '../ability'
import type { Asked } from '../question'
import { thereIs } from '../yes-no'
import { type Fact, type State, tellFacts } from './state'

const WHAT = /什么|么东西|多少(?!钱?(?:以上|[才就能可]))|几(?:块|元)|(?<!能|可以)送(?!的?券)|有啥/
const FROM = /(?<!消费|花)满|以上|门槛|(?:多少|几)钱?[才就]?(?:能|可以)用|最低/
const LASTING = /有效|过期|到期|(?:多久|几天|多少天)(?!前|没|不|就|才|发|收)|用到|还能用/
/** How many were given out, and who used them, the coupons' own records tell. */
const COUNTED = /[用领](?:了|过|掉)[了]?(?=[没几多吗的]|$)|[来人]用|[送发]了|没[发用领]|领没|谁|哪些人|几张|有用|介绍|刷/

const ON = /(?:[开停关])[着的了]/
const from = (least: number): Fact => [FROM, least ? `满${money(least)}才能用` : '多少钱都能用，没有门槛']
const lasting = (days: number): Fact => [LASTING, `领了${days}天内有效`]

function tellWelcome(asked: Asked): string | undefined {
  if (COUNTED.test(asked.said.about)) return undefined
  const gift = asked.store.first(welcomes, { shopId: asked.shop.id })
  if (!gift?.enabled) return '现在什么也不送：“新人券”没有打开。要送，在商户中心点“新人券”，打开开关。'
  const more = [gift.balance && `${money(gift.balance)}零钱`, gift.points && `${gift.points}积分`].filter(Boolean)
  const what = `新会员入会就送一张${couponValueText({ discount_type: gift.kind, discount_value: couponValue(gift) }).replace(/^¥(.*)/, '$1元')}券（${gift.title}）${more.length ? `，另送${more.join('和')}` : ''}`
  return `${ON.test(asked.said.about) ? '开着，' : thereIs(asked, 1)}${tellFacts(asked, [[WHAT, what], from(gift.minSpend), lasting(gift.validDays)])}要改，在商户中心点“新人券”。`
}

/** When each rule writes. */
const rules: [said: RegExp, kind: RuleKind, when: (trigger: Record<string, unknown>) => string][] = [
  [/生日/, 'birthday', ({ days_before_birthday: days }) => `生日前${days}天自动发`],
  [/流失|挽回|半年/, 'lost_warning', ({ lost_days: days }) => `${days}天没来的自动发`],
  [/没来|不来|沉睡|唤醒/, 'sleep_wake', ({ sleep_days: days }) => `${days}天没来的自动发`],
  [/复购|常来|来[^，,]{0,3}次/, 'repurchase', ({ min_visits: visits }) => `来满${visits}次自动发`],
  [/满额|消费满|花[满到]/, 'amount_reward', ({ min_amount: sum }) => `消费满${String(sum)}元自动发`],
  [/节日|过节|祝福/, 'festival', ({ event }) => `${String(event)}前一天自动发`],
]

const GONE = 150
const WHERE = '要改，在“生意Marrowind”里点“自动巡航”旁边的“设置”。'

function tellRule(asked: Asked): string | undefined {
  const { store, shop: { id: shopId }, said } = asked
  const { about, days } = said
  // Who stayed away half a year is given up, not asleep.
  const isLong = /[没不]来/.test(about) && days[0]?.from < dayAfter(dayOf(), -GONE)
  const [, kind, whenOf] = rules.find(([said]) => said.test(isLong ? `流失${about}` : about)) ?? []
  const rule = kind && store.first(cruiseRules, { shopId, kind })
  if (!rule || COUNTED.test(about)) return undefined
  const isOff = !store.has(cruises, { shopId, enabled: true }) ? '“自动巡航”没有打开' : !rule.enabled ? '这条规则暂停了' : undefined
  return `${isOff ? `现在不会自动发，${isOff}。打开以后：` : said.wants.yesNo && /[开停]了|开着|还在|自动/.test(about) ? '开着，' : ''}${tellFacts(asked, factsOf(rule, whenOf!(rule.trigger ?? {})))}${WHERE}`
}

function factsOf({ action }: CruiseRule, when: string): Fact[] {
  const { action_type: type, coupon_amount: value, min_amount: least, valid_days: days, content } = action ?? {}
  const whenAsked: Fact = [/提前|提早|几天前|(?:哪天|什么时候|几时)[^，,]{0,4}发|(?:多久|几天|多少天)(?:没|不|就|才|发|收)|(?:来|消费|花)满?[^，,]{0,3}(?:几|多少)|自动|[开停]了|开着|还在/, when]
  return type === 'send_coupon' ? [whenAsked, [WHAT, `送的是${String(value)}元券`], from(Number(least) * 100), lasting(Number(days))] : [whenAsked, [WHAT, `只发一句话，不送券：“${String(content)}”`]]
}

export const gifts: State[] = [
  { said: /见面礼|入会礼|新人[礼券]|(?:新会员|新人|新客|入会|新进来|新来)[^，,]{0,8}(?:送|给|礼|有什么好处)/, tell: tellWelcome },
  { said: /(?:生日|唤醒|挽回|复购|满额|节日|过节|没来|不来|常来|消费满|花满)[^，,]{0,12}(?:券|礼|关怀|奖励|问候|祝福|自动|规则)|祝福[^，,]{0,4}自动|自动[^，,]{0,6}(?:生日|没来|不来|过节|节日)/, tell: tellRule },
]
