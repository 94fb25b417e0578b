/** Whether a coupon of theirs still holds, and for what they would buy: "80块能用不", "拿去烫头发行不行". */
import { couponDiscount } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan } from '../../../billing/money/amounts'
import { couponValue } from '../../../promotion/coupons/record'
import type { Claim, Coupon } from '../../../promotion/coupons/tables'
import { NUMBER } from '../../../tools/hearing/numbers'
import { money } from '../../records/measure'
import { costOf } from '../find/prices'
import { waresAt } from '../find/wares'
import { waresMeant } from '../hear/wanted'
import { dateText, type Own } from './shops'
import { sumsIn } from './sum-named'

/** Without a claim they don't have it yet. */
export interface Held { claim?: Claim; coupon: Coupon }

const TERMS = new RegExp(`满(${NUMBER})[元块]?减(${NUMBER})`)

export const isOver = ({ claim }: Held) => Boolean(claim?.validUntil && claim.validUntil <= new Date().toISOString())
export const isUsable = (held: Held) => held.claim !== undefined && !held.claim.usedAt && !isOver(held)

export const worthOf = (coupon: Coupon) => ({ discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: inYuan(coupon.minSpend) })
/** What it takes off a bill. */
export const takenOff = (coupon: Coupon, sum: Fen): Fen => inFen(couponDiscount(worthOf(coupon), inYuan(sum)))

/** "12月20日过期了" */
export function standing(held: Held): string {
  const { claim, coupon } = held
  if (!claim && coupon.validDays) return `领了以后${coupon.validDays}天内用`
  if (!claim) return coupon.validUntil ? `${dateText(coupon.validUntil)}截止` : '没有截止的日子'
  if (claim.usedAt) return `${dateText(claim.usedAt)}用掉了`
  return claim.validUntil ? `${dateText(claim.validUntil)}${isOver(held) ? '过期了' : '到期'}` : '一直有效'
}

/** What they would buy with it: a sum that they name, or goods. */
function billIn(asker: Own, { shopId }: Coupon, question: string): Fen {
  const [bill] = sumsIn(question.replace(TERMS, ''))
  const shop = asker.town.shops.find(({ id }) => id === shopId)
  const wanted = bill || !shop ? [] : waresMeant(waresAt(asker, [shop]), question.replace(/[^ ，]*券/, ' ')).wanted
  return bill?.sum ?? wanted.reduce((all, one) => all + costOf(one).sum, 0) as Fen
}

/** "不能，要满100元才能用，80元还差20元" */
export function whetherUsable(asker: Own, held: Held, question: string): string {
  const { coupon, claim } = held
  if (claim && !isUsable(held)) return `${standing(held)}，不能再用`
  const bill = billIn(asker, coupon, question)
  const yet = claim ? '' : '，这张你还没领'
  if (bill && bill < coupon.minSpend) return `不能，要满${money(coupon.minSpend)}才能用，${money(bill)}还差${money(coupon.minSpend - bill)}${yet}`
  const off = bill && takenOff(coupon, bill)
  if (off) return `能，${money(bill)}用了券付${money(bill - off)}${yet}`
  return claim ? `还能用，${standing(held)}` : `能用${yet}`
}
