import { isNotNull } from 'drizzle-orm'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, mustConfirm } from '../../core/commands'
import type { Store } from '../../core/store'
import { returnCoupon } from '../../promotion/coupons/redeem'
import { claims } from '../../promotion/coupons/tables'
import { takeBackGifts } from './gifts'
import { linesText, whenText } from './in-words'
import { paidSince } from './paid-since'
import { orderCalled } from './status'
import { type Order, orders } from './tables'

/** Whose coupon was used for it may have got that with another booking that was called off, too. */
function backTo(store: Store, { claimId, memberId }: Order): string {
  const isUsable = claimId && returnCoupon(store, claimId)
  if (memberId) takeBackGifts(store, memberId)
  if (!claimId) return ''
  return store.has(claims, claimId) ? isUsable ? ' Its coupon can be used again.' : ' Its coupon has expired meanwhile.' : ' Its coupon had come with a booking that was called off, too.'
}

export default {
  'cancel-order': {
    usage: 'NUMBER',
    does: 'an order that was called off by phone ends, its coupon comes back, and what came with it goes; its page shows the number',
    run({ store }, number = '') {
      const order = orderCalled(store, number) ?? refuse(`There is no order "${number}".`)
      const what = [`${order.number} at ${store.find(shops, order.shopId)?.name}`, linesText(order).replaceAll('\n', '、'), whenText(order)].filter(Boolean).join(', ')
      if (order.state !== 'booked') refuse(`Nothing was done: order ${what} was ${order.state === 'done' ? 'written off' : 'cancelled'} already.`)
      // Once it is cancelled, neither side's page tells it any more.
      const paid = paidSince(store, order)
      const owed = paid && ` Since it was ordered, its resident ${paid}: where that was for this order, the shop has to give it back.`
      const used = store.has(claims, [{ orderId: order.id }, isNotNull(claims.usedAt)]) ? ' The gift that came with it was used already.' : ''
      mustConfirm(`Order ${what} ends, and nobody can bring it back.${owed}${used}`)
      store.change(orders, order.id, { state: 'cancelled' })
      return `Cancelled order ${what}.${backTo(store, order)}${owed}`
    },
  },
} satisfies Commands
