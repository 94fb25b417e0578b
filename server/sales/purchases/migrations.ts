import { gte, isNotNull, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { withoutNotices } from '../../assistants/autopilot/rules'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, startOf } from '../../core/town-time'
import { cardMoves } from '../../loyalty/cards/tables'
import { footprints } from '../footprints/tables'
import { dueOf } from '../orders/paid-for'
import { orders } from '../orders/tables'
import { receivedOf } from '../payments/settle'
import { type OrderPart, payments } from '../payments/tables'
import { recalculateAll, recalculateShop } from './recalculate'
import { recalculation, visits } from './tables'

export default {
  /** Sums were kept by adding to them, and began when somebody joined. */
  [recalculation](store: Store) {
    // Who only stood at a counter left nothing else.
    store.db.run(sql`insert or ignore into ${visits} ("shopId", "memberId", day, "stoodAt", bought) select "shopId", "memberId", date("lastAt", '+8 hours'), "lastAt", '[]' from ${footprints}`)
    recalculateAll(store, (store, shopId) => {
      nameOrders(store, shopId)
      withoutNotices(store, shopId, () => recalculateShop(store, shopId))
    })
  },
}

/** Nobody was asked what they paid for. Earlier versions went by the sums: what they found stays, so that no customer loses anything. */
function nameOrders(store: Store, shopId: ShopId) {
  const isPaid = new Set<number>()
  const payerOf = (name: string) => {
    const [kind, id] = name.split('-')
    if (kind === 'card') return { table: cardMoves, ...store.find(cardMoves, Number(id))! }
    const payment = store.find(payments, Number(id))!
    return { table: payments, ...payment, worth: receivedOf(payment) }
  }
  const note = (name: string, part: OrderPart) => {
    const { table, id, paidFor } = payerOf(name)
    isPaid.add(part.orderId)
    if (!paidFor.some(({ orderId }) => orderId === part.orderId)) store.change(table, id, { paidFor: [...paidFor, part] })
  }
  /** What of it other orders leave. */
  const leftOf = (name: string, order: number) => {
    const { worth, paidFor } = payerOf(name)
    return paidFor.reduce((left, part) => part.orderId === order ? left : left - part.worth, worth)
  }

  for (const { id, amount, paidBy } of store.all(visits, { shopId }).flatMap(({ bought }) => bought).filter(({ id }) => id.startsWith('order-'))) {
    const orderId = Number(id.slice(6))
    // Not every version noted what was due at the counter: it is what nobody has paid.
    let worth = Math.min(amount, paidBy.reduce((sum, payer) => sum + leftOf(payer, orderId), 0))
    let price = dueOf(store.find(orders, orderId)!) - (amount - worth)
    for (const payer of paidBy) {
      const left = leftOf(payer, orderId)
      const part = { orderId, price: payer === paidBy.at(-1) ? price : Math.min(left, price), worth: Math.min(left, worth) }
      note(payer, part)
      price -= part.price
      worth -= part.worth
    }
  }

  // An order that waits stood in no purchase yet, and the first versions kept none: who paid just what was due had paid for it.
  for (const order of store.all(orders, [{ shopId, state: ['booked', 'done'] }, isNotNull(orders.memberId)])) {
    const { id: orderId, memberId, createdAt, doneAt } = order
    const price = dueOf(order)
    const sameDay = doneAt ? sql`${payments.paidAt} >= ${startOf(dayOf(doneAt))} and ${payments.paidAt} < ${startOf(dayAfter(dayOf(doneAt), 1))}` : undefined
    const payment = isPaid.has(orderId) || !price ? undefined
      : store.first(payments, [{ shopId, memberId, state: 'success', amount: price }, sql`${payments.paidFor} = '[]'`, gte(payments.paidAt, createdAt), sameDay])
    if (payment) note(`payment-${payment.id}`, { orderId, price, worth: receivedOf(payment) })
  }
}
