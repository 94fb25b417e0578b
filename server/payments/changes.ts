/** What others change of a payment, under its name: no other folder writes the table. */
import type { Store } from '../store'
import { payments } from './tables'

/** It turned out to be for this order. */
export function payForOrder(store: Store, id: number, orderId: number) {
  store.change(payments, id, { orderId })
}
