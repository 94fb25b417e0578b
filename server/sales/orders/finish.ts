import type { Store } from '../../core/store'
import { beginNow } from '../../promotion/coupons'
import { claims } from '../../promotion/coupons/tables'
import { renewVisit } from '../purchases/recalculate'
import { type Order, orders } from './tables'

/** The resident came for it, and the shop wrote it off. */
export function finishOrder(store: Store, order: Order, at = new Date().toISOString()) {
  store.change(orders, order.id, { state: 'done', doneAt: at })
  beginNow(store, store.all(claims, { orderId: order.id, usedAt: null }))
  renewVisit(store, order.shopId, order.memberId, at)
}
