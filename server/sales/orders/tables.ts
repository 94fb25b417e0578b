import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { BusinessType } from '../../catalog/shops/tables'
import type { Row } from '../../core/store'
import { gone, id, index, integer, list, number, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** One thing of an order, at the price of one with all that was chosen. */
export interface OrderLine {
  productId: number
  name: string
  /** Such as its size, taste and extras. */
  choices: string[]
  price: Fen
  /** What of the price is for paid extras. */
  extras?: number
  quantity: number
}

/** What a resident wants of a shop, and when. */
export const orders = table('orders', {
  id: id(),
  number: text().notNull(),
  /** Eight digits that the shop writes the order off by. */
  verifyCode: text().notNull(),
  shopId: number<ShopId>(),
  /** Nobody has to be logged in to book. */
  memberId: integer().$type<MemberId>(),
  type: integer().$type<BusinessType>().notNull(),
  /** Empty when only a time was booked. */
  lines: list<OrderLine>(),
  total: number<Fen>(),
  /** What a coupon took off the total. */
  claimId: integer(),
  discount: integer().$type<Fen>(),
  /** As the resident's calendar and clock show them: 2026-12-22 and 09:30. */
  day: text(),
  time: text(),
  people: integer(),
  technicianId: integer(),
  phone: text(),
  /** Where it is brought, or done; otherwise the resident comes to the shop. */
  address: text(),
  remark: words(),
  state: text().$type<'booked' | 'done' | 'cancelled'>().notNull().default('booked'),
  /** When the shop wrote it off. */
  doneAt: text(),
  createdAt: time(),
}, row => [
  uniqueIndex('orders_code').on(row.verifyCode), index('orders_shop').on(row.shopId, row.state, row.createdAt), index('orders_member').on(row.memberId, row.createdAt),
  index('orders_done').on(row.shopId, row.state, row.doneAt), index('orders_visitor').on(row.shopId, row.memberId, row.state), index('orders_claim').on(row.claimId),
  index('orders_day').on(row.shopId, row.state, row.day),
])
gone(orders, 'place')
export type Order = Row<typeof orders>
