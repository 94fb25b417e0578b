import { id, number, table, text, uniqueIndex } from '../../core/store/columns'

/** Shops and products whose words have changed since the index was brought up to date; the database itself notes them. */
export const searchChanges = table('searchChanges', {
  id: id(), kind: text().$type<'shop' | 'product'>().notNull(), itemId: number(),
}, row => [uniqueIndex('searchChanges_once').on(row.kind, row.itemId)])
