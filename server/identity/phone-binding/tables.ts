import { gone, id, index, table, text, time, words } from '../../core/store/columns'

/** The codes that prove a number. Where nothing sends them, the town's own command shows them. */
export const smsCodes = table('smsCodes', {
  id: id(), phone: text().notNull(), code: text().notNull(), at: time(),
  /** Who asked for it: a login, or an address; the operator has none. */
  from: words(),
}, row => [index('smsCodes_phone').on(row.phone)])
gone(smsCodes, 'asker')
gone('phoneCodes')
