import { readValue } from '../../../src/shared/sizes'
import { inYuan } from '../../billing/money/amounts'
import type { Product } from '../../catalog/products/tables'
import type { BusinessType } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { groupsOf } from './sizes'
import { productCategories } from './tables'

/** What merchants call the kinds of their goods. */
export type ProductKind = 'retail' | 'food' | 'service'
export const typesOf: Record<ProductKind, BusinessType[]> = { retail: [1], food: [4], service: [2, 3] }
const kindOf: Record<BusinessType, ProductKind> = { 1: 'retail', 2: 'service', 3: 'service', 4: 'food' }

/** A product in its merchant's words: `sell_price` is what is paid, `price` the list price. */
export function merchantProduct(store: Store, product: Product) {
  const { id, type, name, price, listPrice, pictures: [cover = ''], category, description, unit, stock, tastes, duration, serviceArea } = product
  const groups = groupsOf(product)
  return {
    id,
    product_type: kindOf[type],
    name,
    sell_price: inYuan(price),
    price: listPrice === undefined ? undefined : inYuan(listPrice),
    cover_image: cover,
    pic: cover,
    category_id: category ? store.first(productCategories, { shopId: product.shopId, name: category })?.id : undefined,
    description,
    unit,
    stock,
    status: product.onSale ? 1 : 0,
    coupon_id: product.giftCouponId,
    spec_options: groups,
    guigedata: groups.length ? JSON.stringify(groups.flatMap(({ values }) => values.map(value => ({ name: readValue(value).name })))) : '',
    taste_tags: tastes,
    duration,
    service_type: kindOf[type] === 'service' ? type : undefined,
    service_area: serviceArea,
  }
}

/** The list of services calls the paid price `price`, as residents do. */
export const serviceRecord = (store: Store, product: Product) => ({ ...merchantProduct(store, product), price: inYuan(product.price) })
