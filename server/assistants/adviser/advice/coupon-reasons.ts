/** Why a coupon isn't claimed, isn't used, or took nothing off; and what is left to pay with it. */
import { isNotNull } from 'drizzle-orm'
import type { Fen } from '../../../../src/types/numbers'
import { covers, isClaimable, scopeText } from '../../../promotion/coupons/record'
import { takenOff } from '../../../promotion/coupons/redeem'
import { claims, type Coupon } from '../../../promotion/coupons/tables'
import { payments } from '../../../sales/payments/tables'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { lately } from '../../records/when'
import { during, money } from '../ability'
import { standingOf } from '../figures'
import type { Telling } from '../fixed'
import type { Question } from '../question'
import { couponsNamed, ownCoupons } from '../tables/coupons'
import { REACH } from '../ways/offers'

const namedIn = (asked: Question) => couponsNamed(asked, ownCoupons(asked))
const runningOf = (asked: Question) => ownCoupons(asked).filter(coupon => coupon.active && isClaimable(coupon))

/** "买了二十块怎么没减": what the sum that they name lacks. */
function whyRefused(asked: Question): string | undefined {
  const sum = new RegExp(`(${NUMBER})[元块]`).exec(asked.words)?.[1]
  const named = namedIn(asked)
  const held = sum && (named.length ? named : ownCoupons(asked)).find(({ minSpend }) => minSpend > numberOf(sum) * 100)
  return held ? `${held.title}要满${money(held.minSpend)}才能用，${numberOf(sum)}元不够，所以没减。` : undefined
}

/** How many of the last month's bills were large enough for it, in tenths. */
function reachedBy({ store, shop }: Question, { minSpend }: Coupon): number {
  const bills = store.all(payments, [{ shopId: shop.id, state: 'success' }, during(payments.paidAt, lately(30))])
  return Math.round(bills.filter(({ amount }) => amount >= minSpend).length / Math.max(1, bills.length) * 10)
}

/** The first thing that keeps people from using it. */
function whyNobodyUses(asked: Question, coupon: Coupon): string {
  const { minSpend, kind, scope } = coupon
  const reached = reachedBy(asked, coupon)
  if (minSpend && reached < 5) return `多半是门槛高了：要满${money(minSpend)}，可近30天只有${reached || '不到一'}成的单子到这个数。点“编辑”把门槛降一点。`
  if (kind === 4) return '多半是忘了用：礼品券付款时不会自动减，要客人出示、到店核销。收银时问一句“有没有券”。'
  if (scope.length) return '多半是能买的太少：它只能买指定的商品。点“编辑”，“使用范围”改成全场。'
  return '为什么没有记录，多半是忘了手里有券。结账时提醒一句，快到期前再发条站内信。'
}

/** Of those that they name, else of all, the one of which the smallest part was used. */
function whyUnused(asked: Question): string | undefined {
  const named = namedIn(asked)
  const [worst] = (named.length ? named : runningOf(asked)).filter(({ claimed }) => claimed)
    .map(coupon => ({ coupon, used: asked.store.count(claims, [{ couponId: coupon.id }, isNotNull(claims.usedAt)]) })).sort((a, b) => a.used / a.coupon.claimed - b.used / b.coupon.claimed)
  return worst ? `${worst.coupon.title}领了${worst.coupon.claimed}张，用了${worst.used}张。${whyNobodyUses(asked, worst.coupon)}` : whyUnclaimed(asked)
}

/** Only what lies on the square is seen by everybody. */
function whyUnclaimed(asked: Question): string {
  const off = standingOf(asked)
  if (off?.isOff) return off.text
  const open = runningOf(asked)
  if (!open.length) return '现在没有正在发的券，所以没人领。在商户中心点“优惠券”那一格，右上角“+”建一张。'
  const seen = open.filter(({ plaza }) => plaza).map(({ title }) => title).join('、')
  return `多半是客人看不到：正在发的${open.length}种里，${seen ? `只有${seen}` : '没有一种'}在广场上，别的要你发给客人。${REACH}`
}

const PIECES = new RegExp(`(${NUMBER})(?:[杯份碗件]|个(?!人))`)

/** "买两杯橙橙茶能用奶茶见面券吗", "点了一杯柠檬茶一份小丸子，见面券用不了" */
function tellBill(asked: Question): string | undefined {
  const [coupon] = namedIn(asked).filter(({ kind }) => kind < 4)
  if (!coupon) return undefined
  // Some coupons are called like a product.
  const rest = [coupon.title, coupon.title.slice(-3)].reduce((words, title) => words.replace(title, '券'), asked.words)
  const lines = rest.split(new RegExp(`[，,和加跟]|(?<=[^，,了])(?=${NUMBER}[杯份碗件个])`)).flatMap(part => {
    const product = asked.instead(part).goods?.rows[0]
    return product ? [{ product, pieces: numberOf(PIECES.exec(part)?.[1] ?? '一') }] : []
  })
  if (!lines.length) return undefined
  const total = lines.reduce((sum, { product, pieces }) => sum + product.price * pieces, 0) as Fen
  const bill = `${lines.map(({ product, pieces }) => `${pieces}份${product.name}`).join('加')}${money(total)}`
  if (!covers(coupon, lines.map(({ product }) => product.id))) return `不能用：${coupon.title}${scopeText(asked.store, coupon)}。`
  if (total < coupon.minSpend) return `不能用：${coupon.title}要满${money(coupon.minSpend)}，${bill}，还差${money(coupon.minSpend - total)}。`
  const off = takenOff(coupon, total)
  return `能用，到手${money(total - off)}：${bill}，${coupon.title}减${money(off)}。`
}

/** "见面券怎么用不了" has a reason where they say what was bought. */
export const tellRefused = (asked: Question): string | undefined => /用不了|不能用|没减|用不上/.test(asked.words) ? tellBill(asked) : undefined

/** By the questions that name them. */
export const ofCoupons = {
  券怎么没人领: whyUnclaimed, 券领了怎么没人用: whyUnused, 买够了钱怎么没减: whyRefused, '买两杯能用这张券吗，到手多少钱': tellBill,
  一个人怎么领了好几张券: '看那张券的“每人限领”填的是几张。点“编辑”改成1，以后就只能领一张。',
} satisfies Record<string, Telling>
