import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, integer, number, table, time } from '../../core/store/columns'

/** Something that a shop took at its counter: a coupon or an order. */
export const writeOffs = table('writeOffs', {
  id: id(),
  shopId: number<ShopId>(),
  memberId: integer().$type<MemberId>(),
  claimId: integer(),
  orderId: integer(),
  /** Who did it; absent for the merchant themselves. */
  staffId: integer(),
  at: time(),
}, row => [index('writeOffs_shop').on(row.shopId, row.at), index('writeOffs_visitor').on(row.shopId, row.memberId, row.at), index('writeOffs_member').on(row.memberId, row.shopId)])
export type WriteOff = Row<typeof writeOffs>
