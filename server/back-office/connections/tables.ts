import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, formerly, id, index, number, older, record, table, text, time, uniqueIndex, words } from '../../core/store/columns'

export type ConnectionState = 'pending' | 'authorized' | 'expired' | 'revoked' | 'error'
export type Synced = Record<'product' | 'trade' | 'member' | 'order', number>

/** A shop's link to an outside service. */
export const connections = table('connections', {
  id: id(), shopId: number<ShopId>(), service: text().notNull(), state: text().$type<ConnectionState>().notNull().default('authorized'), enabled: flag(true), primary: flag(),
  authorizedAt: text(), expiresAt: text(), syncedAt: text(), synced: record<Synced>(),
}, row => [uniqueIndex('connections_once').on(row.shopId, row.service)])
older(connections, { service: 'platform' })
export type Connection = Row<typeof connections>

export const syncRuns = table('syncRuns', {
  id: id(), shopId: number<ShopId>(), service: text().notNull(), kind: text().$type<keyof Synced>().notNull(), succeeded: flag(true), count: count(),
  duration: count(), error: words(), at: time(),
}, row => [index('syncRuns_shop').on(row.shopId, row.id)])
older(syncRuns, { service: 'platform' })
export type SyncRun = Row<typeof syncRuns>

/** Whoever holds the secret may agree for this shop and service, once. */
export const invitations = table(
  'connectionInvitations',
  { id: id(), shopId: number<ShopId>(), service: text().notNull(), secret: text().notNull(), at: time() },
  row => [uniqueIndex('connectionInvitations_secret').on(row.secret)],
)
formerly(invitations, 'platformInvitations')
older(invitations, { service: 'platform' })
