import { count, id, table, text, uniqueIndex } from '../../core/store/columns'

/** How often somebody asked the assistant on a day; without a login their phone did. */
export const guestQuestions = table('guestQuestions', {
  id: id(), asker: text().notNull(), day: text().notNull(), count: count(),
}, row => [uniqueIndex('guestQuestions_asker').on(row.asker, row.day)])
