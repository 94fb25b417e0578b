import { randomUUID } from 'node:crypto'
import { gone, id, index, table, text, time } from '../../core/store/columns'

/** The codes that prove a number. Where nothing sends them, the town's own command shows them. */
export const smsCodes = table('smsCodes', {
  id: id(), phone: text().notNull(), code: text().notNull(), at: time(),
  /** Only the phone that asked for it knows this. */
  asker: text().$defaultFn(randomUUID),
}, row => [index('smsCodes_phone').on(row.phone)])
gone('phoneCodes')
