import type { SpecGroup } from '../../../src/shared/sizes'
import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, index, integer, list, number, table, text, time, words } from '../../core/store/columns'
import type { BusinessType } from '../shops/tables'

export interface ProductChoice { id: number; name: string; price: number }

export const USUAL_MINUTES = 30

export const products = table('products', {
  id: id(),
  shopId: number<ShopId>(),
  name: text().notNull(),
  type: integer().$type<BusinessType>().notNull(),
  price: number<Fen>(),
  /** The list price, when there is a lower one. */
  listPrice: integer().$type<Fen>(),
  pictures: list(),
  description: words(),
  /** What one piece is called: 份, 瓶. */
  unit: words(),
  stock: integer(),
  /** HTML. */
  detail: words(),
  tags: list(),
  /** The shop's own category, by its name. */
  category: words(),
  /** In the shop's own books. */
  sales: count(),
  /** What of them counts in rankings, and stands on pages: one piece a day for each customer. */
  rankedSales: count(),
  /** Kept by the word index: its place on its shop's shelf, the bestseller first, then its sales. */
  shelfRank: count(),
  /** Length of a service in minutes, `USUAL_MINUTES` where nobody said. */
  duration: integer(),
  /** How far a service comes. */
  serviceArea: words(),
  /** Food: tastes to choose from, and paid extras. */
  tastes: list(),
  addons: list<ProductChoice>(),
  /** Kinds with prices of their own, and the groups of which they are the combinations. */
  specs: list<ProductChoice>(),
  specGroups: list<SpecGroup>(),
  /** A gift coupon that comes with an order. */
  giftCouponId: integer(),
  onSale: flag(true),
  /** Orders and reviews still speak of it. */
  deletedAt: text(),
  createdAt: time(),
}, row => [
  index('products_shop').on(row.shopId, row.onSale),
  index('products_shelf').on(row.onSale, row.shelfRank, row.shopId),
  index('products_kind').on(row.onSale, row.type, row.shelfRank, row.shopId),
])
export type Product = Row<typeof products>
