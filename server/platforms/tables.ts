import type { ShopId } from '../../src/types/numbers'
import type { Row } from '../store'
import { count, flag, id, index, number, record, table, text, time, uniqueIndex, words } from '../store/columns'

export type ConnectionState = 'pending' | 'authorized' | 'expired' | 'revoked' | 'error'
export type Synced = Record<'product' | 'trade' | 'member' | 'order', number>

/** A shop's link to a platform elsewhere. */
export const connections = table('connections', {
  id: id(), shopId: number<ShopId>(), platform: text().notNull(), state: text().$type<ConnectionState>().notNull().default('authorized'), enabled: flag(true), primary: flag(),
  authorizedAt: text(), expiresAt: text(), syncedAt: text(), synced: record<Synced>(),
}, row => [uniqueIndex('connections_once').on(row.shopId, row.platform)])
export type Connection = Row<typeof connections>

export const syncRuns = table('syncRuns', {
  id: id(), shopId: number<ShopId>(), platform: text().notNull(), kind: text().$type<keyof Synced>().notNull(), succeeded: flag(true), count: count(),
  duration: count(), error: words(), at: time(),
}, row => [index('syncRuns_shop').on(row.shopId, row.id)])
export type SyncRun = Row<typeof syncRuns>

/** Whoever holds the secret may agree for this shop and platform, once. */
export const invitations = table(
  'platformInvitations',
  { id: id(), shopId: number<ShopId>(), platform: text().notNull(), secret: text().notNull(), at: time() },
  row => [uniqueIndex('platformInvitations_secret').on(row.secret)],
)
