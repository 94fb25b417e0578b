import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, index, number, table, text, time } from '../../core/store/columns'

/** What a stored-value card can be filled with: what is paid, and what comes on top. In fen. */
export const rechargePlans = table('rechargePlans', {
  id: id(), shopId: number<ShopId>(), name: text().notNull(), paid: number<Fen>(), gift: count<Fen>(), sortOrder: count(), enabled: flag(true), at: time(),
}, row => [index('rechargePlans_shop').on(row.shopId, row.sortOrder)])
export type RechargePlan = Row<typeof rechargePlans>
