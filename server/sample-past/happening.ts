import { type Order, orders } from '../orders/tables'
import type { Store } from '../store'
import { writeOffs } from '../write-offs/tables'

export interface Happening { at: string; happen: (at: string) => void }

/** The shop wrote it off then. */
export function finishOrder(store: Store, { id, shopId, memberId }: Order, at: string) {
  store.change(orders, id, { state: 'done', doneAt: at })
  store.add(writeOffs, { orderId: id, shopId, memberId, at })
}
