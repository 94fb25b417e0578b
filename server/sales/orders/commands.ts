import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, mustConfirm } from '../../core/commands'
import { returnCoupon } from '../../promotion/coupons/redeem'
import { linesText, whenText } from './in-words'
import { paidSince } from './paid-since'
import { orderCalled } from './status'
import { orders } from './tables'

export default {
  'cancel-order': {
    usage: 'NUMBER',
    does: 'an order that was called off by phone ends, and its coupon comes back; its page shows the number',
    run({ store }, number = '', sure) {
      const order = orderCalled(store, number) ?? refuse(`There is no order "${number}".`)
      const what = [`${order.number} at ${store.find(shops, order.shopId)?.name}`, linesText(order).replaceAll('\n', '、'), whenText(order)].filter(Boolean).join(', ')
      if (order.state !== 'booked') refuse(`Nothing was done: order ${what} was ${order.state === 'done' ? 'written off' : 'cancelled'} already.`)
      // Once it is cancelled, neither side's page tells it any more.
      const paid = paidSince(store, order)
      const owed = paid && ` Since it was ordered, its resident ${paid}: where that was for this order, the shop has to give it back.`
      mustConfirm(sure, `Order ${what} ends, and nobody can bring it back.${owed}`)
      store.change(orders, order.id, { state: 'cancelled' })
      const coupon = order.claimId ? returnCoupon(store, order.claimId) ? ' Its coupon can be used again.' : ' Its coupon has expired meanwhile.' : ''
      return `Cancelled order ${what}.${coupon}${owed}`
    },
  },
} satisfies Commands
