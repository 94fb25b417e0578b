import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, integer, list, number, table, time, words } from '../../core/store/columns'

export const reviews = table('reviews', {
  id: id(),
  shopId: number<ShopId>(),
  productId: integer(),
  orderId: integer(),
  memberId: number<MemberId>(),
  anonymous: flag(),
  /** 1 to 5; the part scores only where they were given. */
  score: number(),
  taste: integer(),
  environment: integer(),
  service: integer(),
  content: words(),
  tags: list(),
  pictures: list(),
  replies: list(),
  published: flag(),
  createdAt: time(),
}, row => [
  index('reviews_shop').on(row.shopId, row.published, row.createdAt), index('reviews_product').on(row.productId, row.published, row.createdAt),
  index('reviews_member').on(row.memberId, row.published, row.createdAt), index('reviews_waiting').on(row.published, row.createdAt),
])
export type Review = Row<typeof reviews>
