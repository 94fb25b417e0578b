/** Every sum that a shop is paid stands in its book from then on, with what it was for where that is plain. */
import { products } from '../../catalog/products/tables'
import type { NewRow, Store } from '../../core/store'
import type { Card, CardMove } from '../../loyalty/cards/tables'
import { orders } from '../orders/tables'
import type { Payment } from '../payments/tables'
import { ledgerEntries } from './tables'

/** `received` is what came in, in fen. */
export function enterPayment(store: Store, payment: Payment, received: number) {
  const { id: sourceId, shopId, amount: price, paidAt, paidFor } = payment
  // Who named an order said what it was for; another sum tells it only when one product has that price.
  const named = store.each(orders, paidFor.map(({ orderId }) => orderId))
  const name = named.flatMap(({ lines }) => lines.map(({ name }) => name)).join('、') || onlyOneFor(store, shopId, price)
  enter(store, { shopId, source: 'payment', sourceId, at: paidAt!, amount: received, price, name })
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
