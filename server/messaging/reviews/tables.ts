import { type SQL, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, integer, list, number, table, text, time, words } from '../../core/store/columns'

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
  /** When it did so by itself; absent where the operator published it. */
  appearedAt: text(),
  /** Why the operator took it back, which may be nothing; absent unless they did. */
  rejected: text(),
  createdAt: time(),
}, row => [
  index('reviews_shop').on(row.shopId, row.published, row.createdAt), index('reviews_product').on(row.productId, row.published, row.createdAt),
  index('reviews_member').on(row.memberId, row.published, row.createdAt), index('reviews_waiting').on(row.published, row.createdAt),
])
export type Review = Row<typeof reviews>

/**
 * The reviews that others read, and that scores are made of: of each person the newest, so that nobody lifts or sinks a shop alone.
 * The earlier ones stay in the writer's own list, and don't return in place of one that the operator took back.
 */
export const ofShop = (shopId: ShopId | undefined): SQL => newest('shopId', shopId)
/** Whatever else they wrote of its shop since. */
export const ofProduct = (productId: number): SQL => newest('productId', productId)

const newest = (of: 'shopId' | 'productId', id: number | undefined): SQL => sql`(${reviews[of]} = ${id ?? null} and ${reviews.published} = 1 and ${reviews.rejected} is null and not exists (
  select 1 from ${reviews} as later where later."memberId" = ${reviews.memberId} and later.${sql.identifier(of)} = ${id ?? null}
  and later.published = 1 and (later."createdAt", later.id) > (${reviews.createdAt}, ${reviews.id})))`
