import type { Row } from '../store'
import { id, index, number, table, time, uniqueIndex } from '../store/columns'

/** A resident who joined a shop's own club. */
export const shopMembers = table('shopMembers', {
  id: id(), memberId: number(), shopId: number(), joinedAt: time(),
}, row => [uniqueIndex('shopMembers_once').on(row.shopId, row.memberId), index('shopMembers_member').on(row.memberId)])
export type ShopMember = Row<typeof shopMembers>
