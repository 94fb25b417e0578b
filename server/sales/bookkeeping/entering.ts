/** Every sum that a shop is paid stands in its book from then on, with what it was for where that is plain. */
import { products } from '../../catalog/products/tables'
import type { NewRow, Store } from '../../core/store'
import type { Card, CardMove } from '../../loyalty/cards/tables'
import type { Order } from '../orders/tables'
import { type Payment, payments } from '../payments/tables'
import { ordersPaidBy, purchaseOf } from '../purchases/list'
import { dueOf } from '../purchases/pairs'
import { ledgerEntries } from './tables'

/** `received` is what came in, in fen. */
export function enterPayment(store: Store, payment: Payment, received: number) {
  const { id: sourceId, shopId, amount: price, paidAt } = payment
  // An order says what it was for; a sum at the counter only when one product has that price.
  const name = orderedWith(store, payment) || onlyOneFor(store, shopId, price)
  enter(store, { shopId, source: 'payment', sourceId, at: paidAt!, amount: received, price, name })
}

/** Who pays first has the order written off later: only then is it plain what was paid for. What the merchant has said stays. */
export function namePayments(store: Store, order: Order) {
  const paidBy = purchaseOf(store, order)?.paidBy ?? []
  for (const payment of store.each(payments, paidBy.flatMap(id => id.startsWith('payment-') ? Number(id.slice(8)) : []))) {
    const name = orderedWith(store, payment)
    if (name) store.change(ledgerEntries, { source: 'payment', sourceId: payment.id, state: ['pending', 'auto_confirmed'] }, { state: 'auto_confirmed', name })
  }
}

function orderedWith(store: Store, payment: Payment): string {
  const paidFor = ordersPaidBy(store, payment)
  return paidFor.reduce((sum, order) => sum + dueOf(order), 0) === payment.amount ? paidFor.flatMap(({ lines }) => lines.map(({ name }) => name)).join('、') : ''
}

export const enterCard = (store: Store, { name }: Card, { id: sourceId, shopId, at, paid }: CardMove) =>
  enter(store, { shopId, source: 'card', sourceId, at, amount: paid, price: paid, name })

function enter(store: Store, entry: Omit<NewRow<typeof ledgerEntries>, 'state'>) {
  store.add(ledgerEntries, { ...entry, state: entry.name ? 'auto_confirmed' : 'pending' })
}

function onlyOneFor(store: Store, shopId: number, price: number): string {
  const [product, other] = store.all(products, { shopId, price, onSale: true, deletedAt: null }, { limit: 2 })
  return product && !other ? product.name : ''
}
