import type { DataOf, RowOf } from './call'

/** How far a member's way with a shop has come. */
export type Stage = 'new' | 'active' | 'dormant' | 'lost'

/** A shop's member, as their merchant sees them. Money in yuan, `churnRisk` in percent. */
export type Customer = RowOf<'GET /api/merchant-dashboard/members'>

/** All that the shop knows of them. */
export type CustomerProfile = DataOf<`GET /api/merchant-dashboard/member/${string}`>
