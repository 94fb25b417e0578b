/** A product as its merchant changes it, from the record and back. */
import { shortYuan, typedYuan } from '@/shared/format'
import { type RawOf, readList, textOf, words } from '@/shared/records/fields'
import { choicesOf, countChoices, faultIn, keptValue, MOST_CHOICES, readValue, type SpecValue } from '@/shared/sizes'
import type { DataOf } from '@/types/call'
import type { ProductType } from '../shelf/kinds'
import { countFrom, priceFrom } from '../shelf/typed'

export interface SpecGroup { name: string; values: SpecValue[] }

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
  specs: SpecGroup[]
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
  specs: (readList(raw.spec_options) as { name: string; values: string[] }[]).map(({ name, values }) => ({ name, values: values.map(readValue) })),
})

export const newValue = (): SpecValue => ({ name: '', price: '' })
export const newGroup = (): SpecGroup => ({ name: '', values: [newValue()] })

/** "+2.50", "16": whatever else somebody types there is no price. */
function priceOf({ price }: SpecValue): string {
  const [, plus, sum] = /^\s*([+＋]?)(.*)$/.exec(price)!
  return sum.trim() && `${plus && '+'}${shortYuan(priceFrom(sum))}`
}

function filled(groups: SpecGroup[]) {
  const kept = groups
    .map(({ name, values }) => ({ name: name.trim(), values: values.filter(({ name }) => name.trim()) }))
    .filter(({ name, values }) => name && values.length)
  return kept.length ? kept.map(({ name, values }) => ({ name, values: values.map(value => keptValue({ name: value.name.trim(), price: priceOf(value) })) })) : undefined
}

/** What customers will read, from the cheapest choice to the dearest: a slip shows before it is saved. */
export function pricesInWords({ specs, sellPrice }: ProductForm): string {
  const price = Math.round((typedYuan(sellPrice) ?? 0) * 100)
  try {
    const groups = filled(specs) ?? []
    const fault = faultIn(groups, price)
    if (fault || !groups.length || countChoices(groups, price) > MOST_CHOICES) return fault ?? ''
    const choices = choicesOf(groups, price).sort((a, b) => a.price - b.price)
    const [cheapest, dearest] = [choices[0], choices.at(-1)!].map(({ name, price }) => ({ name, price: `¥${shortYuan(price / 100)}` }))
    return cheapest.price === dearest.price ? `每种规格都是${dearest.price}` : `顾客看到 ${cheapest.name} ${cheapest.price} 至 ${dearest.name} ${dearest.price}`
  } catch (why) {
    // What stands in a field of price is none yet.
    return String(why)
  }
}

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
      : { stock: countFrom(form.stock, 100), unit: form.unit, spec_options: filled(form.specs) },
  }
}
