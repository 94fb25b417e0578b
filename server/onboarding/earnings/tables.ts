import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, integer, number, real, table, text, time } from '../../core/store/columns'

const entry = {
  id: id(),
  /** A plan that the shop bought, or the commission on what it was paid. */
  kind: text().$type<'subscription' | 'transaction'>().notNull(),
  /** The operator's order, or the payment. */
  referenceId: number(),
  shopId: number<ShopId>(),
  partnerId: number(),
  /** Who brought the shop in for them, and their share on that day. */
  employeeId: integer(),
  rate: real().notNull().default(0),
  amount: number<Fen>(),
  partnerShare: number<Fen>(),
  employeeShare: number<Fen>(),
  /** "2026-12". */
  month: text().notNull(),
  at: time(),
}

/** What the operator earned by a shop, and what those got of it who won that shop. All sums in fen; one that was given back is below zero. */
export const earnings = table('earnings', entry, row => [
  index('earnings_employee').on(row.employeeId, row.at),
  index('earnings_reference').on(row.kind, row.referenceId),
])
export type Earning = Row<typeof earnings>

/** The same as people read it: each plan by itself, the commissions on a shop's payments added up for the month. */
export const earningSums = table('earningSums', entry, row => [
  index('earningSums_partner').on(row.partnerId, row.month), index('earningSums_employee').on(row.employeeId, row.month),
  index('earningSums_shop').on(row.shopId, row.month),
])
