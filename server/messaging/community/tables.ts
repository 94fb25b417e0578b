import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, gone, id, index, integer, list, number, real, record, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** 1 published, 2 waiting for review, 3 rejected, -1 taken back by a shop, whose monthly quota still counts it. */
export type Status = 1 | 2 | 3 | -1

/** What an operator may have to look at. */
const reviewed = { status: integer().$type<Status>().notNull().default(1), rejectReason: text() }

/** Everything that residents and shops tell the town, jobs and promotions too: one sequence of ids for all of it. */
export const posts = table('posts', {
  id: id(),
  /** 1 post, 2 convenience notice, 3 hiring, 4 job seeking, 5 promotion, 6 second-hand. */
  type: integer().$type<1 | 2 | 3 | 4 | 5 | 6>().notNull(),
  /** Who wrote it; a shop's post has the shop alone. */
  memberId: integer().$type<MemberId>(),
  shopId: integer().$type<ShopId>(),
  title: words(),
  content: words(),
  pictures: list(),
  tags: list(),
  districtCode: words(),
  /** Of the jobs, or of the shops for a promotion. */
  categoryId: integer(),
  /** The assistant doesn't read it. */
  isPrivate: flag(),
  /** When a promotion is over. */
  endsAt: text(),
  extra: record<Record<string, string>>(),
  // Kept by those who write likes and comments.
  likeCount: count(),
  commentCount: count(),
  viewCount: count(),
  ...reviewed,
  createdAt: time(),
}, row => [index('posts_newest').on(row.status, row.type, row.createdAt), index('posts_member').on(row.memberId), index('posts_shop').on(row.shopId)])
gone(posts, 'likes')
export type Post = Row<typeof posts>

/** A local service that somebody offers: moving, cleaning, locks. */
export const services = table('services', {
  id: id(),
  memberId: number<MemberId>(),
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
  /** About where its writer lives, never the door. */
  latitude: real().notNull(),
  longitude: real().notNull(),
  districtCode: words(),
  likeCount: count(),
  viewCount: count(),
  ...reviewed,
  createdAt: time(),
}, row => [index('services_newest').on(row.status, row.createdAt), index('services_member').on(row.memberId)])
export type ServicePost = Row<typeof services>

/** A member likes a post or a service. */
export const likes = table('likes', {
  id: id(), memberId: number<MemberId>(), kind: text().$type<'post' | 'service'>().notNull(), likedId: number(), at: time(),
}, row => [uniqueIndex('likes_once').on(row.kind, row.likedId, row.memberId)])

export const comments = table('comments', {
  id: id(),
  postId: number(),
  memberId: number<MemberId>(),
  content: text().notNull(),
  /** The member who is answered. */
  answersId: integer(),
  ...reviewed,
  createdAt: time(),
}, row => [index('comments_post').on(row.postId, row.createdAt), index('comments_waiting').on(row.status)])
export type Comment = Row<typeof comments>
