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

/** As the pages ask. Its id names what is due, too, which every payment changes: it answers for no other sum. */
export function toPayRecord(store: Store, order: Order) {
  const { toPay, left, isOpen } = orderStatus(store, order).pay
  return { id: `${order.id}:${left}`, name: linesText(order).replaceAll('\n', '、') || serviceText(store, order), when: whenText(order), to_pay: toPay, due: isOpen ? 0 : inYuan(left) }
}

/** What was answered. Since it was asked, an order may have been paid, also in part, or called off. */
export function ordersNamed(store: Store, answer: unknown, asked: Order[]): Order[] {
  const ids = new Set([answer ?? []].flat())
  const named = asked.filter(order => ids.has(toPayRecord(store, order).id))
  return named.length === ids.size ? named : refuse('订单有变动，请重新选择付的是什么')
}

/** Since then it was called off, or so much was paid for it that less is due than this pays. Where only the shop knows the sum, any payment was all of it. */
export function isSettled(store: Store, { orderId, price }: OrderPart, since: string): boolean {
  const order = store.find(orders, orderId)!
  const { paidAt = '', left, isOpen } = orderStatus(store, order).pay
  return order.state === 'cancelled' || paidAt >= since && price > 0 && (isOpen || price > left)
}

/**
 * What is paid for several orders covers one after the other, and the last one gets the rest. A tip pays nothing of a price.
 * Those whose sum only the shop knows come last; the first that has no price yet takes all.
 */
export function partsOf(store: Store, named: Order[], { price, worth }: { price: Fen; worth: Fen }): OrderPart[] {
  const inTurn = named.map(order => ({ orderId: order.id, ...orderStatus(store, order).pay })).sort((a, b) => Number(a.isOpen) - Number(b.isOpen) || b.left - a.left)
  return inTurn.map(({ orderId, left }, place) => {
    const due = left > 0 ? left : Infinity
    const part = { orderId, price: Math.min(due, price), worth: Math.min(place < inTurn.length - 1 ? due : Infinity, worth) }
    price -= part.price
    worth -= part.worth
    return part
  })
}
