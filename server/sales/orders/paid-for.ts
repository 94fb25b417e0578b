/** What was paid for an order: a payment belongs to the orders that its payer named. */
import { type Column, sql } from 'drizzle-orm'
import type { Fen } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { clockOf, dayOf } from '../../core/town-time'
import { type CardMove, cardMoves, cards } from '../../loyalty/cards/tables'
import { type OrderPart, type PayChannel, type Payment, payments } from '../payments/tables'
import { dayInWords } from './in-words'
import type { Order } from './tables'

/** What its resident has to pay for it, before any of it was paid. */
export const dueOf = ({ total, discount = 0 }: Pick<Order, 'total' | 'discount'>): Fen => total - discount

interface OrderPayment {
  at: string
  means: PayChannel | 'card'
  /** What of the order it pays. */
  price: Fen
  /** "今天12:00在App付过¥30" */
  text: string
}

/** In the app, and by member cards; the first comes first. */
export function paymentsFor(store: Store, order: Order): OrderPayment[] {
  const { id, shopId, memberId } = order
  const namesIt = (paidFor: Column) => sql`exists (select 1 from json_each(${paidFor}) where value ->> 'orderId' = ${id})`
  const tell = (at: string, means: OrderPayment['means'], parts: OrderPart[], how: string): OrderPayment => {
    const { price } = parts.find(({ orderId }) => orderId === id)!
    return { at, means, price, text: `${dayInWords(dayOf(at))}${clockOf(at)}${how}${parts.length > 1 ? `，其中这单¥${yuanWords(price)}` : ''}` }
  }
  return [
    ...store.all(payments, [{ shopId, memberId, state: 'success' }, namesIt(payments.paidFor)]).map(payment => tell(payment.paidAt!, payment.channel, payment.paidFor, inApp(payment, order))),
    ...store.all(cardMoves, [{ shopId, memberId, kind: 'use' }, namesIt(cardMoves.paidFor)]).map(use => tell(use.at, 'card', use.paidFor, byCard(store, use))),
  ].sort((a, b) => a.at.localeCompare(b.at))
}

function inApp({ amount, discount }: Payment, { discount: ordered }: Order): string {
  const [paid, off] = [amount - discount, discount].map(yuanWords)
  // One coupon on the order and another on the payment: who reads the two sums alone misses the rest.
  if (ordered && discount) return `在App付过，订单用券抵¥${yuanWords(ordered)}，付款又用券抵¥${off}，实付¥${paid}`
  return `在App付过¥${paid}${discount ? `（用券抵¥${off}）` : ''}`
}

const byCard = (store: Store, { cardId, amount, uses }: CardMove): string =>
  `用${store.find(cards, cardId)!.name}${amount ? `付过¥${yuanWords(-amount)}` : uses ? `抵过${-uses}次` : '来过'}`
