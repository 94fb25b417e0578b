import type { RowOf } from './call'

/** Somebody who wins shops for a partner, as those see him who lead. `profit_rate` is his share of the partner's half, 0.3 for 30 %; `status` is 1 while he may log in. */
export type PartnerEmployee = RowOf<'GET /api/partner-api/employee/list'>
