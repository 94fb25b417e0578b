import type { DataOf } from '@/types/call'
import type { Product, ProductChoice } from '@/types/product'
import type { BusinessType } from '@/types/shop'
import { idOf, isRecord, numberOf, optionalNumberOf, type RawOf, readList, readTexts, textOf } from '../../shared/records/fields'

function choices(value: unknown): ProductChoice[] {
  return readList(value).filter(isRecord).map(raw => ({ id: idOf(raw, 'id') ?? textOf(raw, 'name'), name: textOf(raw, 'name'), price: numberOf(raw, 'price') }))
}

/** What was chosen, as it is sold now. The one size in which it comes is no choice. */
export const currentSpec = ({ specs }: Product, chosen?: ProductChoice): ProductChoice | undefined => specs.length === 1 ? specs[0] : specs.find(({ id }) => id === chosen?.id)

const productTypes: Record<string, BusinessType> = { retail: 1, service: 2, food: 4 }

export function readProduct(raw: RawOf<DataOf<`GET /api/product/${string}`>>): Product {
  const images = readTexts(raw.images)
  const single = textOf(raw, 'image', 'cover_image', 'pic', 'thumb')
  return {
    id: idOf(raw, 'id', 'goodsid') ?? 0,
    name: textOf(raw, 'name', 'title', 'goodsname'),
    // What is free costs 0, and not what it would cost otherwise.
    price: Number(raw.price ?? raw.sell_price) || 0,
    original_price: numberOf(raw, 'original_price', 'sell_price'),
    sales: numberOf(raw, 'sales', 'sales_count'),
    // Others may note it in words.
    stock: /^\d+$/.test(String(raw.stock)) ? Number(raw.stock) : undefined,
    images: images.length || !single ? images : [single],
    description: textOf(raw, 'description'),
    tags: readTexts(raw.tags),
    detail: textOf(raw, 'detail', 'content'),
    duration: optionalNumberOf(raw, 'duration'),
    business_id: idOf(raw, 'business_id', 'merchant_id', 'merchantId', 'businessid'),
    business_name: textOf(raw, 'business_name', 'merchant_name', 'shop_name', 'businessname'),
    business_address: textOf(raw, 'business_address'),
    business_hours: textOf(raw, 'business_hours'),
    business_type: numberOf(raw, 'business_type') as BusinessType || productTypes[textOf(raw, 'product_type')],
    phone: textOf(raw, 'phone'),
    taste_options: readTexts(raw.taste_options),
    addons: choices(raw.addons),
    specs: choices(raw.specs),
  }
}
