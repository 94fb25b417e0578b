/** What somebody bought at a shop: all that was paid for an order is one purchase, all else was bought by itself. */
import type { Fen } from '../../../src/types/numbers'
import { dueOf } from '../orders/paid-for'
import type { Order, OrderLine } from '../orders/tables'
import type { OrderPart } from '../payments/tables'

/** A payment in the app, or a use of a member card. */
export interface Paid {
  /** Such as "payment-7" or "card-9". */
  id: string
  at: string
  title: string
  /** What the shop got for it. */
  worth: Fen
  paidFor: OrderPart[]
  /** The one service that the card is good for, where it is. */
  productId?: number
}

/** An order that was written off or paid for, or what was paid for anything else. */
export interface Purchase {
  /** Such as "order-5", "booked-5" until it is written off, or the id of what was paid by itself. */
  id: string
  type: 'consume' | 'card'
  title: string
  at: string
  /** What was paid, and the rest. */
  amount: Fen
  /** What no payment covers: it is due at the counter, or was paid there. */
  rest?: Fen
  /** Nothing where it was paid at the counter. */
  paidBy: string[]
  pieces: Pick<OrderLine, 'productId' | 'quantity'>[]
}

/** What of a payment is for one order. */
interface PaidPart extends Paid, OrderPart {}

/** Who names ten orders and pays a fen has paid for the first. */
const covered = ({ paidFor }: Paid) => paidFor.filter(({ price, worth }, place) => !place || price || worth)

/** Takes all orders that were written off, and all that was paid. */
export function purchasesOf(orders: Order[], paid: Paid[]): Purchase[] {
  const parts = new Map<number, PaidPart[]>()
  for (const payer of paid) for (const part of covered(payer)) parts.set(part.orderId, [...parts.get(part.orderId) ?? [], { ...payer, ...part }])
  const done = orders.map(order => ordered(order, parts.get(order.id) ?? []))
  for (const { id } of orders) parts.delete(id)
  return [...done, ...[...parts].map(([id, parts]) => paidAlone(`booked-${id}`, parts)), ...paid.flatMap(forNoOrder).map(payer => paidAlone(payer.id, [payer]))]
}

const typeOf = (payers: string[]): Purchase['type'] => payers.some(id => id.startsWith('card-')) ? 'card' : 'consume'

function ordered(order: Order, parts: PaidPart[]): Purchase {
  const { id, lines, doneAt } = order
  const paidBy = parts.map(({ id }) => id)
  const rest = Math.max(0, parts.reduce((rest, { price }) => rest - price, dueOf(order)))
  return {
    id: `order-${id}`, type: typeOf(paidBy), title: lines.map(({ name }) => name).join('、') || '预订', at: doneAt!,
    amount: parts.reduce((sum, { worth }) => sum + worth, rest), ...rest && { rest }, paidBy,
    pieces: lines.map(({ productId, quantity }) => ({ productId, quantity })),
  }
}

function forNoOrder(payer: Paid): Paid[] {
  const worth = payer.paidFor.reduce((left, part) => left - part.worth, payer.worth)
  return worth || !payer.paidFor.length ? [{ ...payer, worth }] : []
}

/** For an order that still waits, or for none. */
function paidAlone(id: string, payers: Paid[]): Purchase {
  const paidBy = payers.map(({ id }) => id)
  const { at, title } = payers.reduce((latest, payer) => payer.at > latest.at ? payer : latest)
  return {
    id, type: typeOf(paidBy), title, at, amount: payers.reduce((sum, { worth }) => sum + worth, 0), paidBy,
    pieces: payers.flatMap(({ productId }) => productId ? [{ productId, quantity: 1 }] : []),
  }
}
