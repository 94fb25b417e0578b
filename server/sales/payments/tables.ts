import { sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, gone, id, index, integer, list, number, table, text, time, uniqueIndex } from '../../core/store/columns'

export type PayChannel = 'wechat' | 'alipay' | 'cash'

/** What somebody paid for an order that they named, out of one payment, or of one use of a member card. */
export interface OrderPart {
  orderId: number
  /** What of the order's price it pays. */
  price: Fen
  /** What the shop gets for it: a coupon may have made it less. */
  worth: Fen
}

/** What a resident pays to a shop. All sums in fen. */
export const payments = table('payments', {
  id: id(),
  number: text().notNull(),
  shopId: number<ShopId>(),
  memberId: integer().$type<MemberId>(),
  /** Before anything was taken off. */
  amount: number<Fen>(),
  /** The orders that its payer named. Without any it was for something else. */
  paidFor: list<OrderPart>(),
  /** What a coupon takes off. */
  claimId: integer(),
  discount: count<Fen>(),
  /** What of that the operator gives to the shop: its own coupons cost the shop nothing. */
  madeUp: count(),
  /** What comes from the payer's balance. */
  fromBalance: count<Fen>(),
  channel: text().$type<PayChannel>().notNull().default('wechat'),
  /** The channel's own number. */
  transactionId: text(),
  state: text().$type<'pending' | 'success' | 'fail'>().notNull().default('pending'),
  createdAt: time(),
  paidAt: text(),
}, row => [
  uniqueIndex('payments_number').on(row.number), index('payments_latest').on(row.state, row.paidAt),
  // With all that `received` reads: a shop's years are summed from here.
  index('payments_shop').on(row.shopId, row.state, row.paidAt, row.amount, row.discount, row.fromBalance, row.madeUp),
  index('payments_visitor').on(row.shopId, row.memberId, row.state, row.paidAt),
  index('payments_member').on(row.memberId, row.state, row.paidAt), index('payments_claim').on(row.claimId),
])
gone(payments, 'orderId')
export type Payment = Row<typeof payments>

/** What went through the channel, within a query; `chargeOf` tells it of one payment. */
export const charged = sql`max(0, ${payments.amount} - ${payments.discount} - ${payments.fromBalance})`
/** What the shop gets, within a query; `receivedOf` tells it of one payment. What wasn't charged comes from the operator. */
export const received = sql`${charged} + ${payments.fromBalance} + ${payments.madeUp}`
