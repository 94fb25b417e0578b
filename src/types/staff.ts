import type { RowOf } from './call'

/** Somebody who works for a shop and brings it customers, as its merchant sees him; `status` is 1 while he may log in. */
export type Staff = RowOf<'GET /api/merchant/staff/list'>
