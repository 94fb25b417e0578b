/** What the town sells, as anybody may look it up. */
import { and, asc, eq, sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { area, get, sameAs } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse, type Switch } from '../../core/call'
import { findPage } from '../full-text/find-page'
import { categoryIdOf } from '../shops/categories'
import { isClosed } from '../shops/closed'
import { wantedIn } from '../shops/search'
import { type BusinessType, shops } from '../shops/tables'
import { listDiscounted } from './discounted'
import { productRecord } from './record'
import { products } from './tables'

declare module '../../core/calls' { interface Areas { product: typeof productAnswers } }
export const productAnswers = area({
  productList: get(listProducts),
  productSearch: sameAs('productList'),
  discountProducts: get(listDiscounted),
  productDetail: [get(listProducts), get('/:id', showProduct)],
  merchantProductsAll: get(listOwnProducts),
})

function showProduct(call: Call) {
  const product = call.store.find(products, call.pathId())
  return product?.onSale && !isClosed(call.store, product.shopId) ? productRecord(call.store, product) : refuse('商品不存在或已下架')
}

const kinds: Record<BusinessType, string> = { 1: 'retail', 2: 'service', 3: 'service', 4: 'food' }

/** A shop's own shelf, to choose from. */
function listOwnProducts(call: MerchantCall<{ status?: Switch } & Paging>) {
  const onSale = call.flag('status')
  const own = call.store.all(products, { shopId: call.ownShop.id, ...onSale !== undefined && { onSale } })
  return call.whole(own.map(product => ({ ...productRecord(call.store, product), product_type: kinds[product.type], status: product.onSale ? 1 : 0 })))
}

function listProducts(call: Call<{ business_id?: ShopId | string; id?: Id; business_type?: number | string; category_id?: Id; keyword?: string } & Paging>) {
  const shopId = call.number('business_id', 'id')
  const type = call.number('business_type') as BusinessType | undefined
  const category = categoryIdOf(call.number('category_id'))
  const wanted = wantedIn(call.text('keyword'))
  const page = findPage(call, products, {
    kind: 'product',
    wanted,
    where: and(
      eq(products.onSale, true),
      // A shop shows its whole menu, whatever kind the page takes the shop for.
      shopId ? eq(products.shopId, shopId) : type ? eq(products.type, type) : undefined,
      category ? sql`${products.shopId} in (select ${shops.id} from ${shops} where ${shops.categoryId} = ${category})` : undefined,
    ),
    order: wanted.length || shopId ? undefined : category ? sql`+${products.shelfRank}` : asc(products.shelfRank),
  })
  return { ...page, list: page.list.map(product => productRecord(call.store, product)) }
}
