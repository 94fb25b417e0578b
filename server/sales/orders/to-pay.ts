/** Whoever pays at a shop is asked what for, where something that they ordered there isn't paid yet. */
import { isNull, or, sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import type { OrderPart } from '../payments/tables'
import { isServed, linesText, serviceText, whenText } from './in-words'
import { orderStatus } from './status'
import { type Order, orders } from './tables'

/** What they have booked, or got within a day: many a shop writes off first and is paid then. */
export const ordersToPay = (store: Store, { shopId, memberId }: { shopId: ShopId; memberId: MemberId }): Order[] =>
  store.all(orders, [{ shopId, memberId, state: ['booked', 'done'] }, or(isNull(orders.doneAt), sql`${orders.doneAt} >= ${new Date(Date.now() - DAY).toISOString()}`)!])
    .filter(order => (order.state === 'done' || !isServed(order)) && orderStatus(store, order).pay.toPay)

/** As the pages ask. Its id names what is due, too: it answers for no other sum. */
export function toPayRecord(store: Store, order: Order) {
  const { toPay, left = 0 } = orderStatus(store, order).pay
  return { id: `${order.id}:${left}`, name: linesText(order).replaceAll('\n', '、') || serviceText(store, order), when: whenText(order), to_pay: toPay, due: inYuan(left) }
}

/** What was answered. Since it was asked, an order may have been paid, also in part, or called off. */
export function ordersNamed(store: Store, answer: unknown, asked: Order[]): Order[] {
  const ids = new Set([answer ?? []].flat())
  const named = asked.filter(order => ids.has(toPayRecord(store, order).id))
  return named.length === ids.size ? named : refuse('订单有变动，请重新选择付的是什么')
}

/** While the payment sheet was open, another phone may have paid for one of them, so that less is due than this pays, or it was called off. */
export function refuseSettled(store: Store, paidFor: OrderPart[]) {
  for (const { orderId, price } of paidFor) {
    const order = store.find(orders, orderId)!
    const { toPay, left = price } = orderStatus(store, order).pay
    if (order.state === 'cancelled' || !toPay || price > left) refuse('订单已付过或已取消')
  }
}

/** What is paid for several orders covers one after the other, and the last one gets the rest. A tip pays nothing of a price. What has no price yet comes last. */
export function partsOf(store: Store, named: Order[], { price, worth }: { price: Fen; worth: Fen }): OrderPart[] {
  const inTurn = named.map(order => ({ orderId: order.id, left: orderStatus(store, order).pay.left ?? 0 })).sort((a, b) => b.left - a.left)
  return inTurn.map(({ orderId, left }, place) => {
    const most = place < inTurn.length - 1 ? left : Infinity
    const part = { orderId, price: Math.min(left || most, price), worth: Math.min(most, worth) }
    price -= part.price
    worth -= part.worth
    return part
  })
}
