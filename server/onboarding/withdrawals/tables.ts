import type { Fen } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, number, table, text, time, words } from '../../core/store/columns'

/** Money that a partner, or their employee, has asked for. */
export const withdrawals = table('withdrawals', {
  id: id(),
  ownerKind: text().$type<'partner' | 'employee'>().notNull(),
  ownerId: number(),
  /** In fen. It left the balance with the application. */
  amount: number<Fen>(),
  state: text().$type<'pending' | 'processing' | 'paid' | 'rejected'>().notNull().default('pending'),
  holder: words(),
  /** Locked; its last digits may be seen. */
  account: words(),
  accountEnd: words(),
  bank: words(),
  branch: words(),
  reason: words(),
  at: time(),
  paidAt: text(),
}, row => [index('withdrawals_owner').on(row.ownerKind, row.ownerId), index('withdrawals_state').on(row.state)])
export type Withdrawal = Row<typeof withdrawals>
