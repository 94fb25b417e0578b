import { finishOrder } from '../orders/finish'
import type { Order } from '../orders/tables'
import type { Store } from '../store'
import { writeOffs } from '../write-offs/tables'

export interface Happening { at: string; happen: (at: string) => void }

/** The shop wrote it off then. */
export function writeOff(store: Store, order: Order, at: string) {
  const { id, shopId, memberId } = order
  finishOrder(store, order, at)
  store.add(writeOffs, { orderId: id, shopId, memberId, at })
}
