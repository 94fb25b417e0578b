/** An order that was written off and a payment of the same resident, day and shop are one purchase, whichever came first. */
import { gte, lt } from 'drizzle-orm'
import type { Fen } from '../../src/types/numbers'
import { type Order, orders } from '../orders/tables'
import { type Payment, payments } from '../payments/tables'
import type { Store } from '../store'
import { dayAfter, dayOf, startOf } from '../town-time'

/** What its resident has to pay for it. */
export const dueOf = ({ total, discount = 0 }: Pick<Order, 'total' | 'discount'>): Fen => total - discount

const dayAround = (at: string) => [startOf(dayOf(at)), startOf(dayAfter(dayOf(at), 1))]

/** Less than was due paid for something else. */
export function paymentOf(store: Store, order: Order, at: string): Payment | undefined {
  const { shopId, memberId } = order
  const [from, to] = dayAround(at)
  return memberId ? store.first(payments, [
    { shopId, memberId, state: 'success', orderId: null }, gte(payments.paidAt, from), lt(payments.paidAt, to), gte(payments.amount, dueOf(order)),
  ]) : undefined
}

export function orderPaidBy(store: Store, { shopId, memberId, amount }: Payment, at: string): Order | undefined {
  const [from, to] = dayAround(at)
  const done = memberId ? store.all(orders, [{ shopId, memberId, state: 'done' }, gte(orders.doneAt, from), lt(orders.doneAt, to)]) : []
  return done.find(order => dueOf(order) <= amount && !store.has(payments, { orderId: order.id }))
}
