import { inYuan } from '../../billing/money/amounts'
import { elsewhere } from '../../core/area'
import type { Store } from '../../core/store'
import { shops } from '../shops/tables'
import type { Product } from './tables'

const USUAL_UNITS = ['份', '个', '件']

/** What a price is for, where that has to be said: 斤 of "4.5元一斤". */
export const pricedBy = ({ unit }: Pick<Product, 'unit'>): string | undefined => unit && !USUAL_UNITS.includes(unit) ? unit : undefined

/** A product in the words that the phone's pages read. */
export function productRecord(store: Store, product: Product) {
  const shop = store.find(shops, product.shopId)
  const piece = pricedBy(product)
  const choices = (list: Product['addons']) => list.map(({ id, name, price }) => ({ id, name, price: inYuan(price) }))
  return {
    id: product.id,
    name: product.name,
    title: product.name,
    price: inYuan(product.price),
    // Both are shown struck through.
    original_price: product.listPrice && inYuan(product.listPrice),
    sell_price: product.listPrice && inYuan(product.listPrice),
    images: product.pictures,
    image: product.pictures[0] ?? '',
    cover_image: product.pictures[0] ?? '',
    thumb: product.pictures[0] ?? '',
    description: product.description,
    detail: product.detail,
    tags: [piece && `按${piece}卖`, ...product.tags, product.serviceArea && `服务区域：${product.serviceArea}`].filter(Boolean),
    product_type: elsewhere<string>(),
    category: product.category,
    stock: product.stock,
    // What people compare by is what rankings count: nobody sells a thousand to themselves.
    sales: product.rankedSales,
    sales_count: product.rankedSales,
    duration: product.duration,
    taste_options: product.tastes,
    addons: choices(product.addons),
    specs: choices(product.specs),
    business_id: product.shopId,
    merchant_id: product.shopId,
    business_name: shop?.name ?? '',
    merchant_name: shop?.name ?? '',
    shop_name: shop?.name ?? '',
    business_address: shop?.address ?? '',
    business_hours: shop?.hours ?? '',
    business_type: product.type,
    phone: shop?.phone ?? '',
  }
}
