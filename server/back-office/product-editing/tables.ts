import type { ShopId } from '../../../src/types/numbers'
import { count, id, index, integer, list, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** How a category was made: from a template, proposed, or by hand. */
export type CategorySource = 0 | 1 | 2

/** The headings under which a shop sorts what it sells; products name theirs. */
export const productCategories = table('productCategories', {
  id: id(), shopId: number<ShopId>(), name: text().notNull(), sortOrder: count(), source: integer().$type<CategorySource>().notNull().default(0),
}, row => [uniqueIndex('productCategories_name').on(row.shopId, row.name)])

/** What a recognition got wrong, as somebody put it right. */
export const corrections = table('corrections', {
  id: id(), shopId: number<ShopId>(), subject: text().notNull(), corrections: list<unknown>(), original: list<unknown>(), corrected: list<unknown>(), at: time(),
}, row => [index('corrections_shop').on(row.shopId)])
