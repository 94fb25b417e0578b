import type { MemberId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, integer, number, table, text, words } from '../../core/store/columns'

/** What was picked for a member on one day: a coupon or a product. */
export const picks = table('picks', {
  id: id(), memberId: number<MemberId>(), day: text().notNull(), couponId: integer(), productId: integer(), reason: words(), seen: flag(),
  /** By what they like. */
  personalized: flag(true),
}, row => [index('picks_member').on(row.memberId, row.day)])
export type Pick = Row<typeof picks>
