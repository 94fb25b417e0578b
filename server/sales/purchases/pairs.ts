/** What a resident bought at a shop on one day: it follows from that day's records, whatever the sequence in which they came. */
import type { Fen } from '../../../src/types/numbers'
import { dayAfter, HOUR } from '../../core/town-time'
import type { Order, OrderLine } from '../orders/tables'

/** What its resident has to pay for it. */
export const dueOf = ({ total, discount = 0 }: Pick<Order, 'total' | 'discount'>): Fen => total - discount

/** A payment in the app, or a use of a member card. */
export interface Paid {
  /** Such as "payment-7" or "card-9". */
  id: string
  at: string
  title: string
  /** What it may have been for, before a coupon took something off. */
  price: Fen
  /** What the shop got for it. */
  worth: Fen
  /** The one service that the card is good for, where it is. */
  productId?: number
}

/** Purchases are counted by orders, and by what else was paid. */
export interface Purchase {
  /** Such as "order-5", or the id of what was paid by itself. */
  id: string
  type: 'consume' | 'card'
  title: string
  at: string
  /** What was really paid. */
  amount: Fen
  /** What no payment explains: it is due at the counter, or was paid there. */
  rest?: Fen
  /** Nothing where it was paid at the counter. */
  paidBy: string[]
  pieces: Pick<OrderLine, 'productId' | 'quantity'>[]
}

/** Takes the orders that were written off that day, and all that was paid. */
export function purchasesOf(orders: Order[], paid: Paid[]): Purchase[] {
  const day = settled(orders, paid)
  // Who paid more had something else besides.
  for (const payer of day.money) day.settle([payer], closest(day.billsFor(payer), dueIn, payer.price))
  // Who paid less gave the rest at the counter.
  for (const payer of day.money) day.payPart(payer)
  return day.purchases
}

/** What fits exactly: another sum may be all that was due for an order of another day. */
function settled(orders: Order[], paid: Paid[]): Day {
  const day = new Day(orders, paid)
  // An exact sum tells most: one for one, then one for several.
  for (const payer of day.money) day.settle([payer], day.exactFor(payer))
  for (const payer of day.money) day.settle([payer], exactly(day.billsFor(payer), dueIn, payer.price))
  for (const bill of day.unpaid) day.settle(exactly(day.money.filter(({ at }) => bill.order.createdAt <= at), priceOf, bill.due), [bill])
  for (const use of day.uses) day.takeFromCard(use)
  return day
}

/** A resident's records of one day. */
interface Records { day: string; orders: Order[]; paid: Paid[] }

/** Payments that nothing explains on their own day, and orders that nothing paid for then. */
const aloneOn = ({ orders, paid }: Records): Set<string> =>
  new Set(settled(orders, paid).purchases.filter(({ id, paidBy }) => !paidBy.length || paidBy[0] === id).map(({ id }) => id))

/**
 * Who pays for an order on another day than it is written off buys once, too. Such a payment counts with the order's day, if it is exactly what was due
 * and nothing of its own day explains it: for an order that was still open when it was paid, else for one of the day before.
 */
export function joinDays<Day extends Records>(days: Day[]): Day[] {
  const inOrder = days.toSorted((a, b) => a.day.localeCompare(b.day))
  const open = inOrder.flatMap(day => day.orders.map(order => ({ day, order })))
  for (const day of inOrder) {
    // Who pays for each order the day before leaves what was paid on its own day to the next one.
    const alone = aloneOn(day)
    for (const payer of day.paid.filter(({ id, productId }) => alone.has(id) && !productId)) {
      const fitting = open.filter(({ order }) => dueOf(order) === payer.price && order.createdAt <= payer.at)
      const found = fitting.find(other => other.day.day > day.day)
        ?? fitting.find(other => other.day.day === dayAfter(day.day, -1) && aloneOn(other.day).has(`order-${other.order.id}`))
      if (!found) continue
      open.splice(open.indexOf(found), 1)
      day.paid = day.paid.filter(other => other !== payer)
      found.day.paid = [...found.day.paid, payer]
    }
  }
  return inOrder
}

interface Bill { order: Order; due: Fen; worth: Fen; paidBy: Paid[] }
const dueIn = ({ due }: Bill) => due
const priceOf = ({ price }: Paid) => price

class Day {
  readonly #bills: Bill[]
  readonly #unspent: Set<Paid>
  readonly unpaid: Set<Bill>

  constructor(orders: Order[], paid: Paid[]) {
    this.#bills = orders.toSorted((a, b) => a.createdAt.localeCompare(b.createdAt)).map(order => ({ order, due: dueOf(order), worth: 0, paidBy: [] }))
    this.#unspent = new Set(paid.toSorted((a, b) => a.price - b.price || a.at.localeCompare(b.at)))
    this.unpaid = new Set(this.#bills)
  }

  get money() { return [...this.#unspent].filter(({ productId }) => !productId) }
  get uses() { return [...this.#unspent].filter(({ productId }) => productId) }

  /** Nobody pays for what they haven't ordered yet. */
  billsFor({ at }: Pick<Paid, 'at'>) { return [...this.unpaid].filter(({ order }) => order.createdAt <= at) }

  /** Of several that cost the same, the one that was written off next to the payment; who has ordered again since pays for that. */
  exactFor({ at, price }: Paid) {
    const fitting = this.billsFor({ at }).filter(({ due }) => due === price)
    const newest = fitting.at(-1)?.order.createdAt ?? ''
    const apart = ({ order: { doneAt } }: Bill) => doneAt ? Math.abs(Date.parse(doneAt) - Date.parse(at)) : Infinity
    return fitting.filter(({ order: { doneAt } }) => !doneAt || doneAt >= newest).sort((a, b) => apart(a) - apart(b)).slice(0, 1)
  }

  /** These paid for those; where nothing fits, nothing did. */
  settle(payers: Paid[], bills: Bill[]) {
    if (!payers.length || !bills.length) return
    let left = payers.reduce((sum, { worth }) => sum + worth, 0)
    for (const bill of bills) {
      const worth = bill === bills.at(-1) ? left : Math.min(bill.due, left)
      left -= worth
      this.#pay(bill, payers, worth, bill.due)
    }
  }

  /** Who pays something smaller later that day has come again. */
  payPart(payer: Paid) {
    const bill = this.billsFor(payer).find(({ order: { doneAt } }) => !doneAt || Date.parse(payer.at) < Date.parse(doneAt) + HOUR)
    if (bill) this.#pay(bill, [payer], payer.worth, Math.min(bill.due, payer.price))
  }

  /** A card says what it is for, and each use pays for one piece of it. */
  takeFromCard(use: Paid) {
    for (const bill of this.billsFor(use)) {
      const line = bill.order.lines.find(({ productId }) => productId === use.productId)
      const taken = bill.paidBy.filter(({ productId }) => productId === use.productId).length
      if (line && taken < line.quantity) return this.#pay(bill, [use], use.worth, Math.min(bill.due, line.price))
    }
  }

  #pay(bill: Bill, payers: Paid[], worth: Fen, covered: Fen) {
    bill.worth += worth
    bill.due -= covered
    bill.paidBy.push(...payers)
    if (!bill.due) this.unpaid.delete(bill)
    for (const payer of payers) this.#unspent.delete(payer)
  }

  get purchases(): Purchase[] {
    return [...this.#bills.map(ordered), ...[...this.#unspent].map(byItself)].sort((a, b) => a.at.localeCompare(b.at))
  }
}

const typeOf = (paidBy: Paid[]): Purchase['type'] => paidBy.some(({ id }) => id.startsWith('card-')) ? 'card' : 'consume'

const ordered = ({ order: { id, lines, doneAt, createdAt }, due, worth, paidBy }: Bill): Purchase => ({
  id: `order-${id}`, type: typeOf(paidBy), title: lines.map(({ name }) => name).join('、') || '预订', at: paidBy.map(({ at }) => at).sort().at(-1) ?? doneAt ?? createdAt,
  amount: worth + due, ...due && { rest: due }, paidBy: paidBy.map(({ id }) => id), pieces: lines.map(({ productId, quantity }) => ({ productId, quantity })),
})

const byItself = (paid: Paid): Purchase => ({
  id: paid.id, type: typeOf([paid]), title: paid.title, at: paid.at, amount: paid.worth, paidBy: [paid.id], pieces: paid.productId ? [{ productId: paid.productId, quantity: 1 }] : [],
})

/** Among more sums than that, one that fits says nothing. */
const MOST_SUMS = 1000

/** Those parts that together come closest to a sum without passing it; of such, the most. */
function closest<Part>(parts: Part[], sizeOf: (part: Part) => Fen, sum: Fen): Part[] {
  const reached = new Map<Fen, Part[]>([[0, []]])
  for (const part of parts) {
    if (reached.size > MOST_SUMS) break
    for (const [size, chosen] of [...reached]) {
      const next = size + sizeOf(part)
      if (next <= sum && chosen.length >= (reached.get(next)?.length ?? 0)) reached.set(next, [...chosen, part])
    }
  }
  return reached.get(Math.max(...reached.keys()))!
}

function exactly<Part>(parts: Part[], sizeOf: (part: Part) => Fen, sum: Fen): Part[] {
  const found = closest(parts, sizeOf, sum)
  return found.reduce((all, part) => all + sizeOf(part), 0) === sum ? found : []
}
