/** What somebody bought at a shop: a payment belongs to the orders that its payer named, all else was bought by itself. */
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

/** An order that was written off, or what was paid for anything else. */
export interface Purchase {
  /** Such as "order-5", or the id of what was paid by itself. */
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

interface PaidPart extends OrderPart { paidBy: string }

/** Takes all orders that were written off, and all that was paid. */
export function purchasesOf(orders: Order[], paid: Paid[]): Purchase[] {
  const parts = new Map(orders.map(({ id }) => [id, [] as PaidPart[]]))
  for (const { id: paidBy, paidFor } of paid) for (const part of paidFor) parts.get(part.orderId)?.push({ ...part, paidBy })
  return [
    ...orders.map(order => ordered(order, parts.get(order.id)!)),
    ...paid.flatMap(payer => byItself(payer, payer.paidFor.filter(({ orderId }) => parts.has(orderId)))),
  ]
}

const typeOf = (payers: string[]): Purchase['type'] => payers.some(id => id.startsWith('card-')) ? 'card' : 'consume'

function ordered(order: Order, parts: PaidPart[]): Purchase {
  const { id, lines, doneAt } = order
  const paidBy = parts.map(({ paidBy }) => paidBy)
  const rest = Math.max(0, parts.reduce((rest, { price }) => rest - price, dueOf(order)))
  return {
    id: `order-${id}`, type: typeOf(paidBy), title: lines.map(({ name }) => name).join('、') || '预订', at: doneAt!,
    amount: parts.reduce((sum, { worth }) => sum + worth, rest), ...rest && { rest }, paidBy,
    pieces: lines.map(({ productId, quantity }) => ({ productId, quantity })),
  }
}

/** What was paid for an order that still waits counts here until then. */
function byItself({ id, at, title, worth, productId }: Paid, elsewhere: OrderPart[]): Purchase[] {
  const amount = elsewhere.reduce((left, part) => left - part.worth, worth)
  if (elsewhere.length && !amount) return []
  return [{ id, type: typeOf([id]), title, at, amount, paidBy: [id], pieces: productId ? [{ productId, quantity: 1 }] : [] }]
}
