import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { gone, id, integer, table, text, words } from '../../core/store/columns'

/** Runs across the chat; a tap leads to its coupon, shop or page, else it shows its content. */
export const announcements = table('announcements', {
  id: id(), title: text().notNull(), content: words(), couponId: integer(), shopId: integer().$type<ShopId>(), url: text(),
  /** Where it is about no shop, and not about the whole country. */
  districtCode: text(),
})
export type Announcement = Row<typeof announcements>

// They are the same in every town.
gone('quickEntries')
// They follow from the coupons nearby.
gone('guideLines')
