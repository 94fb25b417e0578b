/** Coupons against a bill: which ones hold, what they take off, and that they are used up. */
import { couponDiscount } from '../../../src/shared/coupon'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import { inFen, inYuan } from '../../billing/money/amounts'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { ownsShop } from '../../identity/accounts/owners'
import { hasBegun } from './period'
import { couponValue, covers, heldCoupon, isUsable } from './record'
import { claims, type Coupon } from './tables'

/** What coupons are compared by when no sum is known yet. */
const USUAL_BILL = 10000

interface Bill {
  shopId: ShopId
  memberId: MemberId | undefined
  /** In fen, before anything is taken off. */
  total: Fen
  /** What is ordered. Who pays in the app names nothing. */
  productIds?: number[]
}

/** What the operator's coupons take off, the operator makes up to the shop: only of what is paid in the app, and to nobody who pays their own shop. */
function whyNotHere(store: Store, coupon: Coupon, { shopId, memberId, productIds }: Omit<Bill, 'total'>): string | undefined {
  if (coupon.shopId) return coupon.shopId === shopId ? undefined : '优惠券不可用'
  if (productIds) return '平台券只能在App内付款时使用'
  if (memberId && ownsShop(store, memberId, shopId)) return '平台券不能在自己的店铺使用'
}

/** What the coupon takes off, in fen; refuses one that doesn't hold for this bill. */
export function discountOf(store: Store, claimId: number, bill: Bill): Fen {
  const claim = store.find(claims, claimId)
  const coupon = claim && heldCoupon(store, claim)
  if (!claim || !coupon || claim.memberId !== bill.memberId) refuse('优惠券不可用')
  const obstacle = whyNotHere(store, coupon, bill)
  if (obstacle) refuse(obstacle)
  if (!isUsable(claim)) refuse('优惠券已使用或已过期')
  if (!hasBegun(coupon)) refuse('优惠券还未到使用时间')
  if (bill.total < coupon.minSpend) refuse('未达到优惠券的使用门槛')
  if (!covers(coupon, bill.productIds ?? [])) refuse('优惠券不适用于所选商品')
  return takenOff(coupon, bill.total)
}

/** Uses a claimed coupon up, at this shop. Whether it holds has been checked. */
export function spendCoupon(store: Store, claimId: number, shopId: ShopId, at = new Date().toISOString()) {
  store.change(claims, claimId, { usedAt: at, usedShopId: shopId })
}

/** What it was used for was called off. Tells whether it can be used again, or has expired meanwhile. */
export function returnCoupon(store: Store, claimId: number): boolean {
  store.change(claims, claimId, { usedAt: null, usedShopId: null })
  return isUsable(store.find(claims, claimId)!)
}

/** In fen, of a bill that is large enough. */
export const takenOff = (coupon: Coupon, total: Fen) =>
  inFen(couponDiscount({ discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: inYuan(coupon.minSpend) }, inYuan(total)))

/** All of a member's coupons that hold for a bill, the best first; a bill without a sum yet has every one that may. */
export function usableCoupons(store: Store, { total, ...bill }: Omit<Bill, 'total'> & { total?: Fen }) {
  return store.all(claims, { memberId: bill.memberId, usedAt: null })
    .filter(isUsable)
    .flatMap(claim => {
      const coupon = heldCoupon(store, claim)
      const holds = coupon && coupon.kind !== 5 && !whyNotHere(store, coupon, bill) && covers(coupon, bill.productIds ?? [])
        && hasBegun(coupon) && (total === undefined || total >= coupon.minSpend)
      return holds ? [{ claim, coupon, off: takenOff(coupon, total ?? Math.max(coupon.minSpend, USUAL_BILL)) }] : []
    })
    .sort((a, b) => b.off - a.off)
    .map(({ claim, coupon }) => ({
      record_id: claim.id,
      title: coupon.title,
      discount_type: coupon.kind,
      discount_value: couponValue(coupon),
      min_amount: inYuan(coupon.minSpend),
      valid_end: claim.validUntil ?? '',
      business_id: coupon.shopId,
      business_name: store.find(shops, coupon.shopId)?.name ?? '',
    }))
}
