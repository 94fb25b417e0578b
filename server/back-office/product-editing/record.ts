import { shortYuan } from '../../../src/shared/format'
import { choicesOf, keptValue, type SpecGroup, withoutUsual } from '../../../src/shared/sizes'
import type { Fen } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import type { Product } from '../../catalog/products/tables'
import type { BusinessType } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { productCategories } from './tables'

/** What merchants call the kinds of their goods. */
export type ProductKind = 'retail' | 'food' | 'service'
export const typesOf: Record<ProductKind, BusinessType[]> = { retail: [1], food: [4], service: [2, 3] }
const kindOf: Record<BusinessType, ProductKind> = { 1: 'retail', 2: 'service', 3: 'service', 4: 'food' }

/**
 * Products that were never edited have their combinations alone, and in older towns a size may cost less than the product, or more than any of its values tells.
 * Once all cost the same, whatever their values told.
 */
export function sizesOf({ specGroups, specs, price }: Product): { price: Fen; groups: SpecGroup[] } {
  const told = choicesOf(specGroups, price)
  const usual = Math.min(price, ...specs.map(spec => spec.price))
  const isTold = specs.length === told.length && specs.every((spec, place) => spec.price === told[place].price)
  const isPlain = specGroups.length > 0 && specs.every(spec => spec.price === price)
  const groups = usual === price && (isTold || isPlain) ? specGroups : [{ name: specGroups[0]?.name ?? '规格', values: specs.map(({ name, price }) => keptValue({ name, price: shortYuan(price / 100) })) }]
  return { price: usual, groups: groups.map(({ name, values }) => ({ name, values: values.map(value => withoutUsual(value, usual)) })) }
}

/** A product in its merchant's words: `sell_price` is what is paid, `price` the list price. */
export function merchantProduct(store: Store, product: Product) {
  const { id, type, name, listPrice, pictures: [cover = ''], category, description, unit, stock, tastes, duration, serviceArea } = product
  const { price, groups } = sizesOf(product)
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
    guigedata: groups.length ? JSON.stringify(groups.flatMap(({ values }) => values.map(name => ({ name })))) : '',
    taste_tags: tastes,
    duration,
    service_type: kindOf[type] === 'service' ? type : undefined,
    service_area: serviceArea,
  }
}

/** The list of services calls the paid price `price`, as residents do. */
export const serviceRecord = (store: Store, product: Product) => ({ ...merchantProduct(store, product), price: inYuan(product.price) })
