import { payForOrder } from '../payments/changes'
import { rememberPurchase } from '../purchases/note'
import { dueOf, paymentOf } from '../purchases/pairs'
import type { Store } from '../store'
import { type Order, orders } from './tables'

/** The resident came for it, and the shop wrote it off. */
export function finishOrder(store: Store, order: Order, at = new Date().toISOString()) {
  const { id, shopId, memberId, lines: pieces } = order
  store.change(orders, id, { state: 'done', doneAt: at })
  const payment = paymentOf(store, order, at)
  if (payment) payForOrder(store, payment.id, id)
  rememberPurchase(store, { shopId, memberId, pieces, at, again: Boolean(payment), spent: payment ? 0 : dueOf(order) })
}
