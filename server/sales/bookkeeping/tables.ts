import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, integer, number, table, text, uniqueIndex, words } from '../../core/store/columns'

export type EntryState = 'auto_confirmed' | 'confirmed' | 'pending' | 'skipped'

/** What a payment was for. It repeats what the shop was paid, and moves nothing. */
export const ledgerEntries = table('ledgerEntries', {
  id: id(), shopId: number<ShopId>(), source: text().$type<'payment' | 'card'>().notNull(), sourceId: number(), at: text().notNull(),
  /** What came in, in fen, and the price that it is matched by: before a coupon took something off. */
  amount: number<Fen>(), price: number<Fen>(), name: words(), state: text().$type<EntryState>().notNull(),
}, row => [
  uniqueIndex('ledgerEntries_once').on(row.source, row.sourceId),
  index('ledgerEntries_shop').on(row.shopId, row.at),
  index('ledgerEntries_state').on(row.shopId, row.state, row.at),
])
export type LedgerEntry = Row<typeof ledgerEntries>

/** How often a shop had its prices analysed. */
export const ledgerSetups = table('ledgerSetups', { id: id(), shopId: number<ShopId>(), version: integer().notNull().default(1) }, row => [uniqueIndex('ledgerSetups_shop').on(row.shopId)])
