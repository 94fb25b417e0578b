import { gone, id, table, text, time } from '../../core/store/columns'

/** A developer's app found that this backend and another answer differently. */
export const differences = table('differences', {
  id: id(), method: text().notNull(), url: text().notNull(), differences: text().notNull(), at: time(),
})

gone('events')
