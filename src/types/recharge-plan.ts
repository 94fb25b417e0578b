import type { RowOf } from './call'

/** What a stored-value card can be filled with: paid, given on top, and both together. In yuan. */
export type CardRechargePlan = RowOf<'GET /api/card/recharge-plan/list'>
