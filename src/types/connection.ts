import type { RowOf } from './call'

/** An outside service that a shop can be linked to, such a link, and one of the runs that bring its data. */
export type OutsideService = RowOf<'GET /api/quorvex-business/ext/platforms'>
export type Connection = RowOf<'GET /api/quorvex-business/ext/connections'>
export type SyncLogEntry = RowOf<'GET /api/quorvex-business/ext/sync-log'>
