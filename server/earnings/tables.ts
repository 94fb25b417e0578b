import type { Fen, ShopId } from '../../src/types/numbers'
import type { Row } from '../store'
import { id, index, integer, number, real, table, text, time } from '../store/columns'

/** What the platform earned by a shop, and what those got of it who won that shop. All sums in fen; one that was given back is below zero. */
export const earnings = table('earnings', {
  id: id(),
  /** A plan that the shop bought, or the commission on what it was paid. */
  kind: text().$type<'subscription' | 'transaction'>().notNull(),
  /** The platform's order, or the payment. */
  referenceId: number(),
  shopId: number<ShopId>(),
  partnerId: number(),
  /** Who brought the shop in for him, and his share on that day. */
  employeeId: integer(),
  rate: real().notNull().default(0),
  amount: number<Fen>(),
  partnerShare: number<Fen>(),
  employeeShare: number<Fen>(),
  /** "2026-12". */
  month: text().notNull(),
  at: time(),
}, row => [
  index('earnings_partner').on(row.partnerId, row.month), index('earnings_employee').on(row.employeeId, row.at),
  index('earnings_reference').on(row.kind, row.referenceId),
])
export type Earning = Row<typeof earnings>
