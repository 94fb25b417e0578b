/** What the shop offers of money: plans to fill a card, and red packets to claim. */
import { dayOf } from '../../../core/town-time'
import { rechargePlans } from '../../../loyalty/recharge-plans/tables'
import { isClaimable } from '../../../promotion/coupons/record'
import { coupons } from '../../../promotion/coupons/tables'
import { campaigns } from '../../../promotion/redpackets/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Asked } from '../question'
import { dayText } from '../takings/days'
import { type State, tellFacts } from './state'

/**
 * Captures the number right after 充, so “充五百” gives 五百. tellPlans compares it, times 100, with
 * what a plan costs.
 */
const FILLED = new RegExp(`充(${NUMBER})`)

/** Whether customers can choose it; who did, and what it brought, the cards' own records tell. */
const IS_ON = /开[着了]|[停关][着了用]|[在再][搞用]|还[在有能]|有哪些|几[个种档]|哪[几些]|能[选充]|选不|有没有|什么方案/
const FILLED_BY = /(?:几个|多少|[有没])人|人[参充会买]|[充值]的人|告诉|设几|[买选]的|谁|收了|少钱/

/**
 * Answers only whether plans can be chosen. Undefined means the question wants something else, and
 * FILLED_BY overrules IS_ON, so “有几个人充” gets no answer here.
 */
function tellPlans({ store, shop: { id: shopId }, said: { about, limit } }: Asked): string | undefined {
  if (!IS_ON.test(about) || FILLED_BY.test(about)) return undefined
  // The limit is spoken in yuan and `paid` is kept in fen, hence the factor 100. For a limit of
  // 300 that is below and included, plans up to 30000 pass; with no limit all do.
  const isMeant = (paid: number) => !limit || (limit.isBelow ? paid < limit.number * 100 : paid > limit.number * 100) || limit.isIncluded && paid === limit.number * 100
  const all = store.all(rechargePlans, { shopId }, { order: '-sortOrder' }).filter(({ paid }) => isMeant(paid))
  // Without a spoken sum this falls back to 零, which the next lines read as “no sum given”. The
  // plan is then sought by the first three characters of its name instead.
  const sum = numberOf(FILLED.exec(about)?.[1] ?? '零')
  const named = all.find(({ name, paid }) => sum ? paid === sum * 100 : about.includes(name.slice(0, 3)))
  // The state comes first in the sentence, since the tests match on the opening words, such as
  // `^停着`.
  if (named) return named.enabled ? `开着，客人现在能选“${named.name}”：付${money(named.paid)}，送${money(named.gift)}。` : `停着，客人现在选不到“${named.name}”（付${money(named.paid)}，送${money(named.gift)}）。要开，在商户中心点“充值方案”，找到它点“启用”。`
  if (sum) return `没有充${sum}元的方案。${tellAll(all)}`
  return tellAll(all)
}

/**
 * Splits the plans by `enabled`. Two on and one off give “开着2个充值方案：…；停着1个：…”; the second half is
 * dropped when none is off.
 */
function tellAll(all: { name: string; enabled: boolean }[]): string {
  const [on, off] = [true, false].map(enabled => all.filter(plan => plan.enabled === enabled).map(({ name }) => name))
  return `${on.length ? `开着${on.length}个充值方案：${on.join('、')}` : '没有开着的充值方案'}${off.length ? `；停着${off.length}个：${off.join('、')}` : ''}。`
}

function tellPackets(asked: Asked): string | undefined {
  if (/钱|账|谁/.test(asked.said.about)) return undefined
  const { store, shop: { id: shopId } } = asked
  // A packet counts only while its campaign is unclosed and its coupon is still claimable. The
  // radius belongs to the campaign, so it is laid over the coupon's fields here.
  const open = store.all(campaigns, { shopId, closedAt: null }).flatMap(({ couponId, radius }) => {
    const packet = store.find(coupons, couponId)
    return packet && isClaimable(packet) ? [{ ...packet, radius }] : []
  })
  // Each packet gets its own line, with its title before the facts that tellFacts picks in the
  // order of the question. With 300 in all and 14 claimed, 286 are left. No open packet gives an
  // empty string, which turns into the closing sentence.
  return open.map(({ title, value, total, claimed, validUntil, radius }) => `${title}${tellFacts(asked, [
    [/到期|结束|发完|什么时候|哪天|几时|几号|多久/, validUntil ? `${dayText(dayOf(validUntil))}结束，领完就提前停` : '没有定结束的日子，领完为止'],
    [/剩|没领|没(?:有)?人领|还有/, `还剩${total - claimed}个没领（一共${total}个）`], [/领了|领走|领掉/, `领走了${claimed}个`], [/多少钱|多大|几块/, `每个${money(value)}`], [/多远|公里|范围|附近/, `${radius / 1000}公里内的人能领`],
  ])}`).join('\n') || '现在没有正在发的红包。'
}

/** Whether one that they name can still be claimed. */
function tellOffer({ store, shop: { id: shopId }, said: { about } }: Asked): string | undefined {
  // The whole title must occur in the question; where several do, the highest id wins.
  const coupon = store.all(coupons, { shopId }, { order: '-id' }).find(({ title }) => about.includes(title))
  if (!coupon) return undefined
  const { id, kind, title, total, claimed } = coupon
  // Kind 5 needs an unclosed campaign besides being claimable; for other kinds isClaimable alone
  // decides.
  const isOn = isClaimable(coupon) && (kind !== 5 || store.has(campaigns, { couponId: id, closedAt: null }))
  const unit = kind === 5 ? '个' : '张'
  return `${isOn ? '没有停，还能领' : '停了，没人能再领'}：${title}领走了${claimed}${unit}${total > 0 ? `，一共${total}${unit}` : ''}。`
}

/**
 * `said` is only a first sieve. Each `tell` reads the question again and may still return
 * undefined.
 */
export const offers: State[] = [
  { said: /(?:券|红包)[^，,]{0,9}(?:停[了没掉着]|下架了?没?|还在[发领]|还能领)/, tell: tellOffer },
  { said: new RegExp(`充值(?:方案|活动|[^，,]{0,6}档)|充${NUMBER}[^，,]{0,6}方案|周年庆[^，,]{0,5}充|充${NUMBER}[块元]?送`), tell: tellPlans },
  { said: /红包.{0,12}(?:到期|结束|发完|剩[^，,]{0,3}个|没领|没人领|多远|公里|范围)/, tell: tellPackets },
]
