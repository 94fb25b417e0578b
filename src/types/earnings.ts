import type { RowOf } from './call'

/** One entry of what an employee earned, by the names that each of two pages knows. */
export type ProfitEntry = RowOf<'GET /api/profit/employee/details'>
