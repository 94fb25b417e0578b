import type { Row } from '../../core/store'
import { id, integer, table, text, words } from '../../core/store/columns'

/** Pictures at the head of the mall. A tap opens 1 a shop, 2 a product, 3 a page of the app, 4 nothing. */
export const banners = table('banners', {
  id: id(), title: text().notNull(), picture: text().notNull(), linkType: integer().$type<1 | 2 | 3 | 4>().notNull(), link: words(),
  /** Where it is shown; everywhere when it is empty. */
  regionCode: words(),
})
export type Banner = Row<typeof banners>

/** What goes on in town. */
export const activities = table('activities', { id: id(), title: text().notNull(), subtitle: words(), picture: text().notNull(), tag: words() })
