/** What paid for an order, as the shop's books have it: each payment stands under the order that it was for. */
import { gte } from 'drizzle-orm'
import { yuanWords } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { clockOf, dayAfter, dayOf, startOf } from '../../core/town-time'
import { cardMoves, cards } from '../../loyalty/cards/tables'
import { payments } from '../payments/tables'
import { dueOf, joinDays, type Paid, type Purchase, purchasesOf } from '../purchases/pairs'
import { type DayAtShop, daysAt } from '../purchases/records'
import { visits } from '../purchases/tables'
import { dayInWords, isServed } from './in-words'
import { type Order, orders } from './tables'

const FEW = 3

/**
 * Whether all is paid, and how: "今天12:00在App付过¥30". What paid for several orders says so.
 * While something is due, whatever else was paid since it was ordered stands there too: nobody but those two knows what a deposit was for.
 */
export function paidFor(store: Store, order: Order): { isWhole: boolean; how: string } {
  const { id, shopId, memberId, state, doneAt } = order
  if (!memberId || state === 'cancelled') return { isWhole: false, how: '' }
  const waiting = store.all(orders, { shopId, memberId, state: 'booked' }).filter(other => other.id === id || !isServed(other) && dayOf(other.createdAt) <= dayAfter(dayOf(doneAt), 1))
  // Of several that cost the same it may be any, until the first is written off.
  const different = waiting.filter(other => other.id === id || state === 'done' || dueOf(other) !== dueOf(order))
  const days = different.length ? onceWrittenOff(store, different, order) : []
  const purchases = days.length ? days.flatMap(({ orders, paid }) => purchasesOf(orders, paid)) : store.first(visits, { shopId, memberId, day: dayOf(doneAt) })?.bought ?? []
  const { paidBy, rest } = purchases.find(purchase => purchase.id === `order-${id}`) ?? { paidBy: [] as string[] }
  const isWhole = paidBy.length > 0 && !rest
  const how = paidBy.map(payer => {
    const others = purchases.filter(purchase => purchase.paidBy.includes(payer)).length - 1
    return `${howPaid(store, payer, order)}${others ? `，连同另${others}单` : ''}`
  })
  if (state === 'booked' && !isWhole) {
    const isFor = ({ productId }: Paid) => !productId || order.lines.some(line => line.productId === productId)
    const others = unexplained(days, purchases).filter(payer => payer.at >= order.createdAt && !paidBy.includes(payer.id) && isFor(payer))
    how.push(...others.slice(-FEW).map(({ id }) => howPaid(store, id, order)))
  }
  if (how.length && different.length < waiting.length) how.push('另有同价的订单待核销')
  return { isWhole, how: how.join('，') }
}

/** Payments of more than what they are known to have paid for. A part of what was due may have been for anything. */
function unexplained(days: DayAtShop[], purchases: Purchase[]): Paid[] {
  const called = new Map<string, Order>(days.flatMap(({ orders }) => orders.map(order => [`order-${order.id}`, order])))
  const known = (payer: string) => purchases.reduce((sum, { id, paidBy, rest }) => {
    const order = paidBy.includes(payer) ? called.get(id) : undefined
    return order && !rest ? sum + dueOf(order) : sum
  }, 0)
  return days.flatMap(({ paid }) => paid).filter(({ id, price }) => price > known(id) || purchases.some(purchase => purchase.id === id)).sort((a, b) => a.at.localeCompare(b.at))
}

/** A shop's books as they will be: whatever waits is written off on its day, at the earliest today. */
function onceWrittenOff(store: Store, waiting: Order[], asked: Order): DayAtShop[] {
  const { shopId, memberId } = asked
  const beginOf = (some: Order[]) => startOf(dayAfter(dayOf(some.map(({ createdAt }) => createdAt).sort()[0]), -1))
  // What was written off meanwhile may have been paid long before.
  const done = store.all(orders, [{ shopId, memberId, state: 'done' }, gte(orders.doneAt, beginOf([asked, ...waiting]))])
  const days = daysAt(store, shopId, { memberId: memberId!, since: beginOf([asked, ...waiting, ...done]) })
  for (const order of waiting) {
    const day = order.day && order.day > dayOf() ? order.day : dayOf()
    const then = days.find(other => other.day === day)
    if (then) then.orders.push(order)
    else days.push({ memberId, day, orders: [order], paid: [] })
  }
  return joinDays(days)
}

function howPaid(store: Store, paidBy: string, { discount: ordered }: Order): string {
  const [kind, id] = paidBy.split('-')
  const when = (at: string) => `${dayInWords(dayOf(at))}${clockOf(at)}`
  if (kind === 'card') {
    const { at, cardId, amount, uses } = store.find(cardMoves, Number(id))!
    return `${when(at)}用${store.find(cards, cardId)!.name}${amount ? `付过¥${yuanWords(-amount)}` : uses ? `抵过${-uses}次` : '来过'}`
  }
  const { paidAt, amount, discount } = store.find(payments, Number(id))!
  const [paid, off] = [amount - discount, discount].map(yuanWords)
  // One coupon on the order and another on the payment: who reads the two sums alone misses the rest.
  if (ordered && discount) return `${when(paidAt!)}在App付过，订单用券抵¥${yuanWords(ordered)}，付款又用券抵¥${off}，实付¥${paid}`
  return `${when(paidAt!)}在App付过¥${paid}${discount ? `（用券抵¥${off}）` : ''}`
}
