import type { DataOf, RowOf } from './call'

/** Somebody sent a customer to another shop. Amounts are yuan. `order_type` 1: the customer buys there, 2: they only came; `status` 0 open, 1 confirmed, 2 refused, 3 ended. */
export type Report = RowOf<'GET /api/cross-store-order/pending'>

/** What came of somebody's reports. */
export type ReportStats = DataOf<'GET /api/cross-store-order/stats'>
export type Activity = ReportStats['activities'][number]
