import type { BusinessType } from '../shops/tables'
import type { Row } from '../store'
import { count, flag, id, index, integer, list, number, table, text, time, words } from '../store/columns'

export interface ProductChoice { id: number; name: string; price: number }

export const products = table('products', {
  id: id(),
  shopId: number(),
  name: text().notNull(),
  type: integer().$type<BusinessType>().notNull(),
  price: number(),
  /** The list price, when there is a lower one. */
  listPrice: integer(),
  pictures: list(),
  description: words(),
  /** HTML. */
  detail: words(),
  tags: list(),
  category: words(),
  sales: count(),
  /** Length of a service in minutes. */
  duration: integer(),
  /** Food: tastes to choose from, and paid extras. */
  tastes: list(),
  addons: list<ProductChoice>(),
  /** Retail: kinds with prices of their own. */
  specs: list<ProductChoice>(),
  /** A gift coupon that comes with an order. */
  giftCouponId: integer(),
  onSale: flag(true),
  createdAt: time(),
}, row => [index('products_shop').on(row.shopId, row.onSale), index('products_sales').on(row.onSale, row.type, row.sales)])
export type Product = Row<typeof products>
