import type { RowOf } from './call'

/** Somebody who wins shops for a partner, as those see them who lead. `profit_rate` is their share of the partner's half, 0.3 for 30 %; `status` is 1 while they may log in. */
export type PartnerEmployee = RowOf<'GET /api/partner-api/employee/list'>
