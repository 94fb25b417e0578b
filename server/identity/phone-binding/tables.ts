import type { MemberId } from '../../../src/types/numbers'
import { count, id, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** The short messages that would go out. Only the town's own command shows them. */
export const phoneCodes = table('phoneCodes', {
  id: id(), memberId: number<MemberId>(), phone: text().notNull(), code: text().notNull(), tries: count(), at: time(),
}, row => [uniqueIndex('phoneCodes_member').on(row.memberId)])
