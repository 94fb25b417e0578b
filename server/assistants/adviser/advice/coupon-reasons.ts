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

const VALID = /认不认|[作算]数|还能用[吗么不]/
const REFUSED = /没[减抵少便优]|用不[了上]|不[能让给]用|扣不了|不能?减|原价/

/** "买了二十块怎么没减": what the sum that they name lacks. */
function whyRefused({ words }: Question, own: Coupon[]): string | undefined {
  const sum = new RegExp(`(${NUMBER})[元块]`).exec(words)?.[1]
  const held = own.find(({ minSpend }) => sum && minSpend > numberOf(sum) * 100)
  return held && `${held.title}要满${money(held.minSpend)}才能用，${numberOf(sum!)}元不够，所以没减。`
}

/** The first thing that keeps people from using it. */
function whyUnused(asked: Question, { id, title, kind, minSpend, scope, validDays, validUntil, active, plaza, claimed }: Coupon): string {
  const { store } = asked
  if (validUntil && dayOf(validUntil) < dayOf()) return `${title}${dayText(dayOf(validUntil))}就到期了${active ? '' : '，也停用了'}，没人领得到。`
  if (!claimed) return `${active ? plaza ? `${title}在广场上，还没人注意到` : `${title}没放到广场，也没发给谁，客人看不到` : `${title}停用了，没人领得到`}。在“生意Marrowind”→“标签”→“精准营销”里随站内信发给会员。`
  const used = store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)])
  const over = store.all(claims, { couponId: id, usedAt: null }).filter(({ validUntil }) => validUntil && validUntil < new Date().toISOString()).length
  const begin = `${title}领了${claimed}张，${used ? `只用了${used}张` : '一张没用'}。`
  const bills = billsOf(asked)
  const enough = bills.filter(sum => sum >= minSpend).length / Math.max(1, bills.length)
  if (minSpend && enough < 0.5) return `多半是门槛高了：${begin}它要满${money(minSpend)}，可近30天只有${Math.round(enough * 10) || '不到一'}成的单子到这个数，平均一单${averageBill(asked)}。点“编辑”把门槛降一点。`
  if (kind === 4) return `多半是忘了用：${begin}礼品券付款时不会自动减，要客人出示、到店核销。收银时问一句“有没有券”，再发条站内信提醒。`
  if (scope.length) return `多半是能买的太少：${begin}它只能买指定的商品。点“编辑”，“使用范围”改成全场。`
  return `为什么没有记录，多半是忘了手里有券：${begin}${over ? `领了${validDays}天就过期，已经过期${over}张。` : ''}结账时提醒一句，快到期前再发条站内信。`
}

/** Only what lies on the square is seen by everybody. */
function whyUnclaimed(open: Coupon[]): string {
  const seen = open.filter(({ plaza }) => plaza).map(({ title }) => title)
  return `多半是客人看不到：正在发的${open.length}种里，${seen.length ? `只有${seen.join('、')}` : '没有一种'}在广场上，别的要你发给客人。${REACH}`
}

export function whyCoupons(asked: Question): string | undefined {
  const { store, shop, words } = asked
  const own = ownCoupons(asked)
  const named = couponsNamed(asked, own)
  if (VALID.test(words)) return '看他手机上的券：写着“未使用”、没过期就认，付款时自动减；显示“已过期”的用不了，也延不了。想给他用，就照那个数当面便宜他。'
  if (REFUSED.test(words)) return whyRefused(asked, named.length ? named : own)
  const [held] = /领了?[两二三四五六七八九十\d]+张/.test(words) ? named : []
  if (held && held.perMember > 1) return `${held.title}的“每人限领”填的是${held.perMember}张，所以能领这么多。点“编辑”改成1，以后就只能领一张。`
  if (/新人券/.test(words) && !store.has(welcomes, { shopId: shop.id, enabled: true })) return '新人券还没打开，所以没有人收到。在商户中心点“新人券”，打开开关、选一张券，以后谁入会谁收到。'
  const open = own.filter(coupon => coupon.active && isClaimable(coupon))
  if (!named.length && open.length && /[没冇不]\S{0,3}[领抢]|领的\S{0,4}少|看不[到见]/.test(words)) return whyUnclaimed(open)
  if (!/(?:没|冇|不).{0,8}[用领换抢来]|[用领换].{0,5}[没少冇不]/.test(words)) return undefined
  const [worst] = (named.length ? named : open).toSorted((a, b) => shareUsed(asked, a) - shareUsed(asked, b))
  return worst && whyUnused(asked, worst)
}
const shareUsed = ({ store }: Question, { id, claimed }: Coupon) => claimed ? store.count(claims, [{ couponId: id }, isNotNull(claims.usedAt)]) / claimed : 1
