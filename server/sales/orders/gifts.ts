/** Some products bring their resident a coupon with each booking, as long as there are any. */
import { gt, isNotNull } from 'drizzle-orm'
import type { MemberId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { dayOf, startOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { giveCoupon, takeBack } from '../../promotion/coupons'
import { hasClaimed, isClaimable } from '../../promotion/coupons/record'
import { claims, type Coupon, coupons } from '../../promotion/coupons/tables'
import { type Order, orders } from './tables'

const giftsOf = (store: Store, { lines }: Order) => lines.flatMap(({ productId }) => store.find(coupons, store.find(products, productId)?.giftCouponId) ?? [])

/** They hold from the booked day on: who books for next autumn can use nothing today. */
export const giftsBegin = ({ day }: Order): string | undefined => day && day > dayOf() ? startOf(day) : undefined

/** Gives those that there are for them. */
export function giveGifts(store: Store, order: Order, gifts = giftsOf(store, order)): Coupon[] {
  const { id: orderId, memberId } = order
  const member = store.find(members, memberId)
  if (!member || member.guestDevice) return []
  const from = giftsBegin(order)
  return gifts.filter(gift => {
    const isDue = isClaimable(store, gift, from ? Date.parse(from) : undefined) && !hasClaimed(store, gift, member)
    if (isDue) giveCoupon(store, gift, member.id, undefined, { orderId, from })
    return isDue
  })
}

/** What came with a booking that was called off goes, unless it was used. Who had only moved the booking gets it with the newer one. */
export function takeBackGifts(store: Store, memberId: MemberId) {
  const lost = store.all(claims, [{ memberId, usedAt: null }, isNotNull(claims.orderId)]).filter(({ orderId }) => store.find(orders, orderId)?.state === 'cancelled')
  takeBack(store, lost)
  for (const { couponId, orderId } of lost) {
    const newer = store.all(orders, [{ memberId, state: ['booked', 'done'] }, gt(orders.id, orderId!)])
    for (const order of newer) giveGifts(store, order, giftsOf(store, order).filter(({ id }) => id === couponId))
  }
}
