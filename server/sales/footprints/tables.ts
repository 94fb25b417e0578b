import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, id, index, number, table, time, uniqueIndex } from '../../core/store/columns'

/** Where a resident has been: one row for each shop, with all their visits. */
export const footprints = table('footprints', {
  id: id(),
  memberId: number<MemberId>(),
  shopId: number<ShopId>(),
  visits: count(),
  /** In fen. */
  spent: count<Fen>(),
  lastAt: time(),
}, row => [
  uniqueIndex('footprints_once').on(row.memberId, row.shopId),
  index('footprints_last').on(row.memberId, row.lastAt),
  index('footprints_shop').on(row.shopId, row.spent),
])
export type Footprint = Row<typeof footprints>
