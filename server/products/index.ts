/** What the town sells, as anybody may look it up. */
import { area, get, sameAs } from '../area'
import { refuse, type Call } from '../call'
import { productRecord } from './record'
import { searchProducts, wantedIn } from '../shops/search'
import { shops, type BusinessType } from '../shops/tables'
import { products, type Product } from './tables'

export const productAnswers = area({
  productList: get(listProducts),
  productSearch: sameAs('productList'),
  productDetail: [get(listProducts), get('/:id', showProduct)],
  merchantProductsAll: get(listOwnProducts),
})

function showProduct(call: Call) {
  const product = call.store.find(products, call.pathId())
  return product?.onSale ? productRecord(call.store, product) : refuse('商品不存在或已下架')
}

const kinds: Record<BusinessType, string> = { 1: 'retail', 2: 'service', 3: 'service', 4: 'food' }

/** A shop's own shelf, to choose from. */
function listOwnProducts(call: Call) {
  const status = call.number('status')
  const own = call.store.all(products, [{ shopId: call.ownShop.id }, status === undefined ? undefined : { onSale: status === 1 }])
  return call.whole(own.map(product => ({ ...productRecord(call.store, product), product_type: kinds[product.type], status: product.onSale ? 1 : 0 })))
}

function listProducts(call: Call) {
  const keyword = call.text('keyword')
  const shopId = call.number('business_id', 'id')
  const type = call.number('business_type')
  const category = call.number('category_id')
  const ofCategory = category ? new Set(call.store.all(shops, { categoryId: category }).map(({ id }) => id)) : undefined
  const found = searchProducts(call.store, wantedIn(keyword))
    .map(({ row }) => row)
    // A shop shows its whole menu, whatever kind the page takes the shop for.
    .filter(product => shopId ? product.shopId === shopId : !type || product.type === type)
    .filter(product => !ofCategory || ofCategory.has(product.shopId))
  const page = call.page(keyword || shopId ? found : mixed(found))
  return { ...page, list: page.list.map(product => productRecord(call.store, product)) }
}

/** Every shop's bestseller, then every shop's second, so that no busy shop fills a page alone. */
function mixed(products: Product[]): Product[] {
  const listed = new Map<number, number>()
  return [...products]
    .sort((a, b) => b.sales - a.sales)
    .map(product => {
      const place = listed.get(product.shopId) ?? 0
      listed.set(product.shopId, place + 1)
      return { product, place }
    })
    .sort((a, b) => a.place - b.place)
    .map(({ product }) => product)
}
