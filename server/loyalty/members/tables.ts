import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, id, index, integer, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** A resident who joined a shop's own club. The record stays when they leave, so that joining again gives nothing twice. */
export const shopMembers = table('shopMembers', {
  id: id(),
  memberId: number<MemberId>(),
  shopId: number<ShopId>(),
  joinedAt: time(),
  leftAt: text(),
  /** Who of the shop's staff brought them. */
  staffId: integer(),
  /** What the shop itself wrote down of them. */
  name: text(),
  /** What they shared with the shop, or told it at its counter. */
  phone: text(),
  birthday: text(),
  // What they have bought since their first purchase, joined or not. Kept here because lists are sorted and chosen by it.
  purchases: count(),
  /** In fen: payments, what was paid at the counter for orders, and what was used of a card; filling a card is no spending. */
  spent: count<Fen>(),
  firstPurchaseAt: text(),
  /** Or when they took something for a coupon. */
  lastPurchaseAt: text(),
}, row => [
  uniqueIndex('shopMembers_once').on(row.shopId, row.memberId), index('shopMembers_member').on(row.memberId),
  index('shopMembers_newest').on(row.shopId, row.joinedAt), index('shopMembers_last').on(row.shopId, row.lastPurchaseAt),
])
export type ShopMember = Row<typeof shopMembers>
