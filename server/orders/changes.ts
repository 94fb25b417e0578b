/** What others change of an order, each under its name: no other folder writes the table. */
import type { Store } from '../store'
import { orders } from './tables'

/** The shop has taken its code. */
export function finishOrder(store: Store, id: number) {
  store.change(orders, id, { state: 'done', doneAt: new Date().toISOString() })
}
