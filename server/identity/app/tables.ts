import type { MemberId, ShopId } from '../../../src/types/numbers'
import { id, index, integer, table, text, time, words } from '../../core/store/columns'

/** Something that a resident did in the app. */
export const events = table('events', {
  id: id(),
  type: text().notNull(),
  targetType: words(),
  targetId: integer(),
  name: words(),
  shopId: integer().$type<ShopId>(),
  memberId: integer().$type<MemberId>(),
  at: time(),
}, row => [index('events_shop').on(row.shopId, row.at), index('events_member').on(row.memberId, row.at)])

/** A developer's app found that this backend and another answer differently. */
export const differences = table('differences', {
  id: id(), method: text().notNull(), url: text().notNull(), differences: text().notNull(), at: time(),
})
