import { gt } from 'drizzle-orm'
import type { Call, Paging } from '../../core/call'
import type { Store } from '../../core/store'
import { ofOpenShops } from '../shops/closed'
import type { BusinessType } from '../shops/tables'
import { productRecord } from './record'
import { type Product, products } from './tables'

/** The kinds as the pages of offers name them. */
export const productTypes: Record<BusinessType, string> = { 1: 'retail', 2: 'service', 3: 'home-service', 4: 'food' }

/** What costs less than its list price, as it stands on the town's shelf: each shop's bestseller first. */
export function discountedProducts(store: Store, most: number): Product[] {
  // Asked kind by kind, the database finds them in this order and stops.
  const found = ([1, 2, 3, 4] as const).flatMap(type =>
    store.all(products, [{ onSale: true, type }, gt(products.listPrice, products.price), ofOpenShops(products.shopId)], { order: 'shelfRank', limit: most }))
  return found.sort((a, b) => a.shelfRank - b.shelfRank).slice(0, most)
}

export function listDiscounted(call: Call<Paging>) {
  const list = discountedProducts(call.store, call.part().limit)
  return { list: list.map(product => ({ ...productRecord(call.store, product), business_type: undefined, product_type: productTypes[product.type] })) }
}
