import { gte, isNotNull, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { withoutNotices } from '../../assistants/autopilot/rules'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { cardMoves } from '../../loyalty/cards/tables'
import { footprints } from '../footprints/tables'
import { dueOf } from '../orders/paid-for'
import { orders } from '../orders/tables'
import { receivedOf } from '../payments/settle'
import { type OrderPart, payments } from '../payments/tables'
import { recalculateAll, recalculateShop } from './recalculate'
import { naming, recalculation, visits } from './tables'

export default {
  /** Wherever it runs, so does the next. */
  [naming](store: Store) {
    // Who only stood at a counter left nothing else.
    store.db.run(sql`insert or ignore into ${visits} ("shopId", "memberId", day, "stoodAt", bought) select "shopId", "memberId", date("lastAt", '+8 hours'), "lastAt", '[]' from ${footprints}`)
    for (const shopId of store.values(shops, 'id')) nameOrders(store, shopId)
  },
  /** Sums were kept by adding to them, and began when somebody joined. Later, a deposit and the rest were two until the order was written off. */
  [recalculation]: (store: Store) => recalculateAll(store, (store, shopId) => withoutNotices(store, shopId, () => recalculateShop(store, shopId))),
}

/** Nobody was asked what they paid for. Earlier versions went by the sums: what they found stays, so that no customer loses anything. */
function nameOrders(store: Store, shopId: ShopId) {
  const found = new Map<string, OrderPart[]>()
  const note = (payer: string, part: OrderPart) => found.set(payer, [...found.get(payer) ?? [], part])
  const rowOf = (payer: string) => {
    const [kind, id] = payer.split('-')
    return { table: kind === 'card' ? cardMoves : payments, id: Number(id) }
  }
  /** What of it other orders leave. */
  const leftOf = (payer: string) => {
    const { table, id } = rowOf(payer)
    const worth = table === cardMoves ? store.find(cardMoves, id)!.worth : receivedOf(store.find(payments, id)!)
    return (found.get(payer) ?? []).reduce((left, part) => left - part.worth, worth)
  }

  for (const { id, amount, paidBy } of store.all(visits, { shopId }).flatMap(({ bought }) => bought).filter(({ id }) => id.startsWith('order-'))) {
    const orderId = Number(id.slice(6))
    // Not every version noted what was due at the counter: it is what nobody has paid.
    let worth = Math.min(amount, paidBy.reduce((sum, payer) => sum + leftOf(payer), 0))
    let price = dueOf(store.find(orders, orderId)!) - (amount - worth)
    for (const payer of paidBy) {
      const left = leftOf(payer)
      const part = { orderId, price: payer === paidBy.at(-1) ? price : Math.min(left, price), worth: Math.min(left, worth) }
      note(payer, part)
      price -= part.price
      worth -= part.worth
    }
  }

  // An order that waits stood in no purchase yet, and the first versions kept none: who paid just what was due had paid for it.
  const isPaid = new Set([...found.values()].flat().map(({ orderId }) => orderId))
  for (const order of store.all(orders, [{ shopId, state: ['booked', 'done'] }, isNotNull(orders.memberId)]).filter(order => !isPaid.has(order.id) && dueOf(order))) {
    const { id: orderId, memberId, createdAt, doneAt } = order
    const price = dueOf(order)
    const fitting = store.all(payments, [{ shopId, memberId, state: 'success', amount: price }, gte(payments.paidAt, createdAt)])
    const payment = fitting.find(({ id, paidAt }) => !found.has(`payment-${id}`) && (!doneAt || dayOf(paidAt) === dayOf(doneAt)))
    if (payment) note(`payment-${payment.id}`, { orderId, price, worth: receivedOf(payment) })
  }

  // What somebody has said themselves stays, where an earlier version has run the town since.
  for (const [payer, paidFor] of found) {
    const { table, id } = rowOf(payer)
    store.change(table, [{ id }, sql`${table.paidFor} = '[]'`], { paidFor })
  }
}
