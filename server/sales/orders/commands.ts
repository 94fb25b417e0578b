import { isNotNull } from 'drizzle-orm'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, mustConfirm } from '../../core/commands'
import type { Store } from '../../core/store'
import { returnCoupon } from '../../promotion/coupons/redeem'
import { claims } from '../../promotion/coupons/tables'
import { takeBackGifts } from './gifts'
import { linesText, whenText } from './in-words'
import { paymentsFor } from './paid-for'
import { orderCalled } from './status'
import { type Order, orders } from './tables'

/** Whose coupon was used for it may have got that with another booking that was called off, too. */
function backTo(store: Store, { claimId, memberId }: Order): string {
  const isUsable = claimId && returnCoupon(store, claimId)
  if (memberId) takeBackGifts(store, memberId)
  if (!claimId) return ''
  if (!store.has(claims, claimId)) return '用掉的券是另一个订单送的，那个订单也取消了，券不退。'
  return isUsable ? '用掉的券已退给顾客，还能再用。' : '用掉的券已经过期，不能再用。'
}

export default {
  'cancel-order': {
    usage: '订单编号',
    does: '顾客和商户在电话里取消了一个订单：结束它，券退给顾客。编号在双方的订单页上，写最后8位也可以',
    run({ store }, number = '') {
      const order = orderCalled(store, number) ?? refuse(`${number ? `没有找到订单“${number}”。` : '哪个订单？'}编号在双方的订单页上，16位或最后8位都可以。`)
      const what = [`${order.number}（${store.find(shops, order.shopId)?.name}）`, linesText(order).replaceAll('\n', '、'), whenText(order)].filter(Boolean).join('，')
      if (order.state !== 'booked') refuse(`订单 ${what} ${order.state === 'done' ? '已经核销，不能取消' : '早就取消了'}。`)
      const paid = paymentsFor(store, order).map(({ text }) => text).join('，')
      const owed = paid && `顾客${paid}，请商户退给他。`
      const used = store.has(claims, [{ orderId: order.id }, isNotNull(claims.usedAt)]) ? '随订单送的券已经用掉了。' : ''
      mustConfirm(`要取消订单 ${what}。取消以后不能恢复。${owed}${used}`)
      store.change(orders, order.id, { state: 'cancelled' })
      return `已取消订单 ${what}。${backTo(store, order)}${owed}`
    },
  },
} satisfies Commands
