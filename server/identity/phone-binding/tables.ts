import { randomUUID } from 'node:crypto'
import { gone, id, index, table, text, time, words } from '../../core/store/columns'

/** The codes that prove a number. Where nothing sends them, the town's own command shows them. */
export const smsCodes = table('smsCodes', {
  id: id(), phone: text().notNull(), code: text().notNull(), at: time(),
  /** Only the phone that asked for it knows this. */
  asker: text().$defaultFn(randomUUID),
  /** The address that it was asked for from; the operator has none. */
  from: words(),
}, row => [index('smsCodes_phone').on(row.phone)])
gone('phoneCodes')
