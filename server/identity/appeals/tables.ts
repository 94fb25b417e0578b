import type { MemberId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, number, table, text, time } from '../../core/store/columns'

/** Residents who may claim no red packets until the freeze is lifted. */
export const freezes = table('freezes', {
  id: id(), memberId: number<MemberId>(), reason: text().notNull(), at: time(), liftedAt: text(),
  /** A person found that it shouldn't have been: it doesn't count against them. */
  mistaken: flag(),
}, row => [index('freezes_member').on(row.memberId, row.liftedAt)])
export type Freeze = Row<typeof freezes>

export type AppealState = 'auto_approved' | 'auto_rejected' | 'escalated' | 'approved' | 'rejected'

export const appeals = table('appeals', {
  id: id(),
  memberId: number<MemberId>(),
  freezeId: number(),
  reason: text().notNull(),
  state: text().$type<AppealState>().notNull(),
  /** Why, in words for them. */
  decision: text().notNull(),
  at: time(),
}, row => [index('appeals_member').on(row.memberId)])
export type Appeal = Row<typeof appeals>
