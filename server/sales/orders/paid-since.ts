import { lte, ne, sql } from 'drizzle-orm'
import { yuanWords } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { clockOf, dayOf, endOf } from '../../core/town-time'
import { cardMoves, cards } from '../../loyalty/cards/tables'
import { payments } from '../payments/tables'
import { dueOf } from '../purchases/pairs'
import { dayInWords, isServed } from './in-words'
import { type Order, orders } from './tables'

const FEW = 3

/**
 * What its resident paid at the shop since they ordered, until the day on which it was written off: "今天12:00在App付过¥30".
 * Nothing ties a payment to an order, so it stands beside what is due and takes nothing off. Whoever hands something over also reads what they have got since:
 * one payment would be shown for several orders. So it also says what else the payment may have been for.
 */
export function paidSince(store: Store, { id, shopId, memberId, createdAt, doneAt, state, discount: ordered }: Order): string {
  if (!memberId || state === 'cancelled') return ''
  const until = doneAt ? endOf(dayOf(doneAt)) : new Date().toISOString()
  const inApp = store.all(payments, [{ shopId, memberId, state: 'success' }, sql`${payments.paidAt} between ${createdAt} and ${until}`])
    .map(({ paidAt, amount, discount }) => {
      const [paid, off] = [amount - discount, discount].map(yuanWords)
      // One coupon on the order and another on the payment: who reads the two sums alone misses the rest.
      if (ordered && discount) return { at: paidAt!, how: `在App付过，订单用券抵¥${yuanWords(ordered)}，付款又用券抵¥${off}，实付¥${paid}` }
      return { at: paidAt!, how: `在App付过¥${paid}${discount ? `（用券抵¥${off}）` : ''}` }
    })
  const byCard = store.all(cardMoves, [{ shopId, memberId, kind: 'use' }, sql`${cardMoves.at} between ${createdAt} and ${until}`])
    .map(({ at, cardId, amount, uses }) => ({ at, how: `用${store.find(cards, cardId)!.name}${amount ? `付过¥${yuanWords(-amount)}` : uses ? `抵过${-uses}次` : '来过'}` }))
  const all = [...inApp, ...byCard].sort((a, b) => b.at.localeCompare(a.at))
  const told = all.slice(0, FEW).map(({ at, how }) => `${dayInWords(dayOf(at))}${clockOf(at)}${how}`).join('，')
  const since = all.at(-1)?.at
  const others = since ? store.all(orders, [{ shopId, memberId, state: 'done' }, ne(orders.id, id), sql`${orders.doneAt} between ${since} and ${doneAt ?? until}`]) : []
  const got = others.reduce((sum, other) => sum + dueOf(other), 0)
  const waiting = since && state === 'booked' ? store.all(orders, [{ shopId, memberId, state }, ne(orders.id, id), lte(orders.createdAt, all[0].at)]).filter(other => !isServed(other)) : []
  const open = waiting.reduce((sum, other) => sum + dueOf(other), 0)
  return `${told}${all.length > FEW ? `，共${all.length}次` : ''}${got ? `，其后另核销过¥${yuanWords(got)}` : ''}${open ? `，另有待核销的订单共¥${yuanWords(open)}` : ''}`
}
