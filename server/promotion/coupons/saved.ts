import type { Store } from '../../core/store'
import { orders } from '../../sales/orders/tables'
import { payments } from '../../sales/payments/tables'
import { heldCoupon } from './record'
import type { Claim } from './tables'

/** What a used coupon took off, in fen: with a payment or an order; at the counter only a sum of its own is known. */
export function savedWith(store: Store, claim: Claim): number {
  const { id: claimId, memberId } = claim
  const bill = store.first(payments, { claimId, state: 'success' }) ?? store.first(orders, { memberId, claimId })
  if (bill) return bill.discount ?? 0
  const coupon = heldCoupon(store, claim)
  return coupon?.kind === 1 || coupon?.kind === 3 ? coupon.value : 0
}
