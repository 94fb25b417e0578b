/** Why a coupon isn't claimed, isn't used, or took nothing off. */
import { isNotNull } from 'drizzle-orm'
import type { Fen } from '../../../../src/types/numbers'
import { dayOf } from '../../../core/town-time'
import { isClaimable } from '../../../promotion/coupons/record'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import { welcomes } from '../../../promotion/newcomers/tables'
import { payments } from '../../../sales/payments/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { dayText } from '../../records/asks'
import { during, money } from '../ability'
import type { Telling } from '../fixed'
import { lately, type Question } from '../question'
import { couponsNamed, ownCoupons } from '../tables/coupons'
import { REACH } from '../ways/offers'

/** All bills of the last month, before anything was taken off. */
export const billsOf = ({ store, shop }: Question): Fen[] => store.all(payments, [{ shopId: shop.id, state: 'success' }, during(payments.paidAt, lately(30))]).map(({ amount }) => amount)
/** In whole yuan. */
export function averageBill(asked: Question): string {
  const bills = billsOf(asked)
  return money(Math.round(bills.reduce((all, sum) => all + sum, 0) / Math.max(1, bills.length) / 100) * 100)
}

const namedIn = (asked: Question) => couponsNamed(asked, ownCoupons(asked))

/** "买了二十块怎么没减": what the sum that they name lacks. */
function whyRefused(asked: Question): string | undefined {
  const sum = new RegExp(`(${NUMBER})[元块]`).exec(asked.words)?.[1]
  const named = namedIn(asked)
  const held = sum && (named.length ? named : ownCoupons(asked)).find(({ minSpend }) => minSpend > numberOf(sum) * 100)
  return held ? `${held.title}要满${money(held.minSpend)}才能用，${numberOf(sum)}元不够，所以没减。` : undefined
}

function whySeveral(asked: Question): string | undefined {
  const held = namedIn(asked).find(({ perMember }) => perMember > 1)
  return held && `${held.title}的“每人限领”填的是${held.perMember}张，所以能领这么多。点“编辑”改成1，以后就只能领一张。`
}

const usedOf = ({ store }: Question, { id }: Coupon) => store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)])

function whyNobodyTook({ title, active, plaza, validUntil }: Coupon): string {
  if (validUntil && dayOf(validUntil) < dayOf()) return `${title}${dayText(dayOf(validUntil))}就到期了${active ? '' : '，也停用了'}，没人领得到。`
  return `${active ? plaza ? `${title}在广场上，还没人注意到` : `${title}没放到广场，也没发给谁，客人看不到` : `${title}停用了，没人领得到`}。在“生意Marrowind”→“标签”→“精准营销”里随站内信发给会员。`
}

/** The first thing that keeps people from using it. */
function whyNobodyUsed(asked: Question, coupon: Coupon): string {
  const { title, kind, minSpend, scope, validDays, claimed } = coupon
  const used = usedOf(asked, coupon)
  const over = asked.store.all(claims, { couponId: coupon.id, usedAt: null }).filter(({ validUntil }) => validUntil && validUntil < new Date().toISOString()).length
  const begin = `${title}领了${claimed}张，${used ? `只用了${used}张` : '一张没用'}。`
  const bills = billsOf(asked)
  const enough = bills.filter(sum => sum >= minSpend).length / Math.max(1, bills.length)
  if (minSpend && enough < 0.5) return `多半是门槛高了：${begin}它要满${money(minSpend)}，可近30天只有${Math.round(enough * 10) || '不到一'}成的单子到这个数，平均一单${averageBill(asked)}。点“编辑”把门槛降一点。`
  if (kind === 4) return `多半是忘了用：${begin}礼品券付款时不会自动减，要客人出示、到店核销。收银时问一句“有没有券”，再发条站内信提醒。`
  if (scope.length) return `多半是能买的太少：${begin}它只能买指定的商品。点“编辑”，“使用范围”改成全场。`
  return `为什么没有记录，多半是忘了手里有券：${begin}${over ? `领了${validDays}天就过期，已经过期${over}张。` : ''}结账时提醒一句，快到期前再发条站内信。`
}

const runningOf = (asked: Question) => ownCoupons(asked).filter(coupon => coupon.active && isClaimable(coupon))

function whyUnused(asked: Question): string | undefined {
  const { store, shop, words } = asked
  if (/新人券/.test(words) && !store.has(welcomes, { shopId: shop.id, enabled: true })) return '新人券还没打开，所以没有人收到。在商户中心点“新人券”，打开开关、选一张券，以后谁入会谁收到。'
  const named = namedIn(asked)
  const [worst] = (named.length ? named : runningOf(asked)).map(coupon => ({ coupon, share: coupon.claimed ? usedOf(asked, coupon) / coupon.claimed : 1 })).sort((a, b) => a.share - b.share)
  return worst && (worst.coupon.claimed ? whyNobodyUsed(asked, worst.coupon) : whyNobodyTook(worst.coupon))
}

/** Only what lies on the square is seen by everybody. */
function whyUnclaimed(asked: Question): string {
  const named = namedIn(asked).find(({ claimed }) => !claimed)
  if (named) return whyNobodyTook(named)
  const open = runningOf(asked)
  if (!open.length) return '现在没有正在发的券，所以没人领。在商户中心点“优惠券”那一格，右上角“+”建一张。'
  const seen = open.filter(({ plaza }) => plaza).map(({ title }) => title)
  return `多半是客人看不到：正在发的${open.length}种里，${seen.length ? `只有${seen.join('、')}` : '没有一种'}在广场上，别的要你发给客人。${REACH}`
}

export const couponReasons = { 券怎么没人领: whyUnclaimed, 券领了怎么没人用: whyUnused, 买够了钱怎么没减: whyRefused, 一个人怎么领了好几张券: whySeveral } satisfies Record<string, Telling>
