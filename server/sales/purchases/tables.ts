import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, gone, id, index, integer, list, number, table, text, uniqueIndex } from '../../core/store/columns'
import type { Purchase } from './bought'

/** The names of two migrations, and of indexes: each runs again wherever a version that doesn't know it has run the town since. */
export const naming = 'a payment belongs to the orders that its payer named'
/** Give it another name when purchases follow from their records in another way. */
export const recalculation = 'what is paid for an order is one purchase'

/**
 * A resident's day at a shop, with all that they bought there. It is recalculated, as a whole, from that day's records whenever one is added;
 * every sum of purchases is a sum of these. Those whom nobody knows share one.
 */
export const visits = table('visits', {
  id: id(),
  shopId: number<ShopId>(),
  memberId: integer().$type<MemberId>(),
  /** The town's: 2026-12-22. */
  day: text().notNull(),
  /** When their phone told that they stand at the counter. No other record tells that. */
  stoodAt: text(),
  /** When they last got something: bought it, or took it for a coupon. */
  gotAt: text(),
  bought: list<Purchase>(),
  purchases: count(),
  spent: count<Fen>(),
}, row => [
  uniqueIndex('visits_once').on(row.shopId, row.memberId, row.day), index(naming).on(row.shopId, row.day, row.purchases, row.memberId), index(recalculation).on(row.memberId, row.day),
])
gone(visits, 'paid')
export type Visit = Row<typeof visits>

/** How many pieces of a product were sold on a day, and how many of them count in rankings. */
export const soldPieces = table('soldPieces', { id: id(), productId: number(), day: text().notNull(), quantity: count(), ranked: count() }, row => [uniqueIndex('soldPieces_day').on(row.productId, row.day)])
