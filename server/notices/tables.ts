import type { Row } from '../store'
import { flag, id, index, integer, number, table, text, time } from '../store/columns'

/** A letter from a shop to one of its members. */
export const notices = table('notices', {
  id: id(),
  shopId: number(),
  memberId: number(),
  title: text().notNull(),
  text: text().notNull(),
  couponId: integer(),
  /** It is all about its coupon. */
  advert: flag(),
  read: flag(),
  at: time(),
}, row => [index('notices_member').on(row.memberId, row.read), index('notices_shop').on(row.shopId, row.at)])
export type Notice = Row<typeof notices>
