/** Whether a coupon of theirs still holds, and what it takes off. */
import { couponDiscount, couponOfferText } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan } from '../../../billing/money/amounts'
import { hasEnded } from '../../../promotion/coupons/period'
import { couponValue, isUsable as canBeUsed } from '../../../promotion/coupons/record'
import type { Claim, Coupon } from '../../../promotion/coupons/tables'
import { dateText } from './shops'

/** Without a claim they don't have it yet. */
export interface Held { claim?: Claim; coupon: Coupon }

/**
 * A coupon without a claim is neither over nor usable, so these two tests aren't opposites;
 * callers that need to know whether it was claimed must look at the claim.
 */
export const isOver = ({ claim }: Held) => claim !== undefined && hasEnded(claim)
export const isUsable = (held: Held) => held.claim !== undefined && canBeUsed(held.claim)

/**
 * The shared coupon functions take the minimum in yuan: a minSpend of 10000 fen becomes 100.
 */
export const worthOf = (coupon: Coupon) => ({ discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: inYuan(coupon.minSpend) })
/** What it takes off a bill. */
export const takenOff = (coupon: Coupon, sum: Fen): Fen => inFen(couponDiscount(worthOf(coupon), inYuan(sum)))

/** "12月20日过期了" */
export function standing(held: Held): string {
  const { claim, coupon } = held
  // The days run from the claim, so before it there is no date to name, only the number of days.
  if (!claim && coupon.validDays) return `领了以后${coupon.validDays}天内用`
  if (!claim) return coupon.validUntil ? `${dateText(coupon.validUntil)}截止` : '没有截止的日子'
  // Use is told before expiry, as the end date no longer matters once the coupon is spent.
  if (claim.usedAt) return `${dateText(claim.usedAt)}用掉了`
  return claim.validUntil ? `${dateText(claim.validUntil)}${isOver(held) ? '过期了' : '到期'}` : '一直有效'
}

/** "满100减20，12月31日到期" */
export const whetherUsable = (held: Held): string => held.claim && !isUsable(held)
  ? `${standing(held)}，不能再用`
  : `${held.coupon.minSpend || !held.claim ? '' : '能用，'}${couponOfferText(worthOf(held.coupon))}，${standing(held)}`
