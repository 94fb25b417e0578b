import type { MemberId } from '../../../src/types/numbers'
import { id, number, table, text, uniqueIndex } from '../../core/store/columns'

/** What the language model wrote to a resident today. */
export const briefings = table('briefings', {
  id: id(), memberId: number<MemberId>(), day: text().notNull(), facts: text().notNull(), text: text().notNull(),
}, row => [uniqueIndex('briefings_member').on(row.memberId)])
