import type { RowOf } from './call'

/** Somebody who works for a shop and brings it customers, as its merchant sees them; `status` is 1 while they may log in. */
export type Staff = RowOf<'GET /api/merchant/staff/list'>
