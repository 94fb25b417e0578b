import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, integer, number, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** The shops that a partner's employee looks after, from the day on which they applied for them. */
export const assignments = table('assignments', {
  id: id(), employeeId: number(), shopId: number<ShopId>(), at: time(),
}, row => [uniqueIndex('assignments_employee').on(row.employeeId, row.shopId), index('assignments_shop').on(row.shopId)])

/** A resident wants to be the town's partner. */
export const partnerApplications = table('partnerApplications', {
  id: id(),
  memberId: number<MemberId>(),
  name: text().notNull(),
  phone: text().notNull(),
  companyName: text().notNull(),
  companyAddress: text().notNull(),
  /** In yuan. */
  capital: number(),
  standing: text().$type<'pending' | 'approved' | 'rejected'>().notNull().default('pending'),
  reason: words(),
  at: time(),
  decidedAt: text(),
  /** Who they became. */
  partnerId: integer(),
}, row => [index('partnerApplications_member').on(row.memberId), index('partnerApplications_standing').on(row.standing)])
export type PartnerApplication = Row<typeof partnerApplications>
