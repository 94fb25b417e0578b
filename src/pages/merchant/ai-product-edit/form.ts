/** A product as its merchant changes it, from the record and back. */
import { type RawOf, textOf, words } from '@/shared/records/fields'
import type { DataOf } from '@/types/call'
import type { ProductType } from '../shelf/kinds'
import { groupsIn, readGroups, type TypedGroup } from '../shelf/sizes'
import { countFrom, priceFrom } from '../shelf/typed'

interface ProductForm {
  name: string
  /** What is paid, and the list price. */
  sellPrice: string
  price: string
  stock: string
  unit: string
  description: string
  cover: string
  onSale: boolean
  /** As it is stored: only its merchant puts a product on sale. */
  wasOnSale: boolean
  categoryId?: number
  duration: string
  serviceType: number
  specs: TypedGroup[]
}

/** A stored 0 is a value too. */
const typed = (value: unknown, usual = '') => value === undefined || value === null ? usual : String(value)

export const readForm = (raw: RawOf<DataOf<'GET /api/ai-product/detail'>>): ProductForm => ({
  name: textOf(raw, 'name'),
  sellPrice: typed(raw.sell_price),
  price: typed(raw.price),
  stock: typed(raw.stock, '100'),
  unit: textOf(raw, 'unit'),
  description: words(raw.description),
  cover: textOf(raw, 'cover_image'),
  onSale: (raw.status ?? 1) === 1,
  wasOnSale: (raw.status ?? 1) === 1,
  categoryId: Number(raw.category_id) || undefined,
  duration: textOf(raw, 'duration') || '30',
  serviceType: Number(raw.service_type) || 2,
  specs: readGroups(raw.spec_options),
})

export function updateOf(form: ProductForm, productType: ProductType) {
  const sell_price = priceFrom(form.sellPrice)
  return {
    product_type: productType,
    name: form.name.trim(),
    sell_price,
    price: priceFrom(form.price) || sell_price,
    description: form.description,
    cover_image: form.cover,
    status: form.onSale ? 1 : 0,
    category_id: form.categoryId ?? null,
    ...productType === 'service'
      ? { duration: countFrom(form.duration, 30), service_type: form.serviceType }
      : { stock: countFrom(form.stock, 100), unit: form.unit, spec_options: groupsIn(form.specs, form.sellPrice) },
  }
}
