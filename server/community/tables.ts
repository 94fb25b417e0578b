import type { Row } from '../store'
import { count, id, index, integer, list, number, real, record, table, text, time, words } from '../store/columns'

export const posts = table('posts', {
  id: id(),
  /** 1 post, 2 convenience notice, 3 hiring, 4 job seeking, 6 second-hand. */
  type: integer().$type<1 | 2 | 3 | 4 | 6>().notNull(),
  memberId: integer(),
  shopId: integer(),
  title: words(),
  content: words(),
  pictures: list(),
  tags: list(),
  districtCode: words(),
  /** The members who like it. */
  likes: list<number>(),
  viewCount: count(),
  /** 1 published, 2 waiting, 3 rejected. */
  status: integer().$type<1 | 2 | 3>().notNull(),
  extra: record<Record<string, string>>(),
  createdAt: time(),
}, row => [index('posts_newest').on(row.status, row.type, row.createdAt), index('posts_member').on(row.memberId), index('posts_shop').on(row.shopId)])
export type Post = Row<typeof posts>

/** A local service that somebody offers: moving, cleaning, locks. */
export const services = table('services', {
  id: id(),
  memberId: number(),
  title: text().notNull(),
  description: words(),
  categoryName: words(),
  tags: list(),
  price: integer(),
  priceText: words(),
  area: words(),
  contactName: words(),
  contactPhone: words(),
  pictures: list(),
  latitude: real().notNull(),
  longitude: real().notNull(),
  districtCode: words(),
  createdAt: time(),
}, row => [index('services_member').on(row.memberId)])
export type ServicePost = Row<typeof services>
