import type { ShopId } from '../../../src/types/numbers'
import { id, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** Until when a shop holds an ad package; bought again, it lasts longer. */
export const advertisements = table('advertisements', {
  id: id(), shopId: number<ShopId>(), packageId: number(), expiresAt: text().notNull(), createdAt: time(),
}, row => [uniqueIndex('advertisements_once').on(row.shopId, row.packageId)])
