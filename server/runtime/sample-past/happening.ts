import type { Store } from '../../core/store'
import { finishOrder } from '../../sales/orders/finish'
import type { Order } from '../../sales/orders/tables'
import { writeOffs } from '../../sales/write-offs/tables'

export interface Happening { at: string; happen: (at: string) => void }

/** The shop wrote it off then. */
export function writeOff(store: Store, order: Order, at: string) {
  const { id, shopId, memberId } = order
  finishOrder(store, order, at)
  store.add(writeOffs, { orderId: id, shopId, memberId, at })
}
