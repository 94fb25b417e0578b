import type { ShopId } from '../../src/types/numbers'
import type { Row } from '../store'
import { flag, id, index, number, table, text, time } from '../store/columns'

export const noticeKinds = ['system', 'activity', 'policy', 'other'] as const

/** What the platform writes to a shop. */
export const platformNotices = table('platformNotices', {
  id: id(),
  shopId: number<ShopId>(),
  kind: text().$type<typeof noticeKinds[number]>().notNull(),
  title: text().notNull(),
  text: text().notNull(),
  read: flag(),
  at: time(),
}, row => [index('platformNotices_shop').on(row.shopId, row.read)])
export type PlatformNotice = Row<typeof platformNotices>
