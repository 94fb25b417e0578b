import type { RowOf } from './call'

/** A shop as the partner and the employee see it who won it; some lists tell less. */
export type WonShop = Partial<RowOf<'GET /api/employee/my-businesses'>>
