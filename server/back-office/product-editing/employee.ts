/** A partner's employee fills the shelves of the shops that they look after. Their pages name prices as residents do: `price` is what is paid. */
import { like } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import { inYuan } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import type { BusinessType } from '../../catalog/shops/tables'
import type { Call, KeeperCall, Paging } from '../../core/call'
import { refuse } from '../../core/call'
import { createProducts } from './create'
import { removeProduct } from './keep'

/** Services at home are services too. */
const typesOf = (call: Call<{ business_type?: number | string }>): BusinessType[] => {
  const type = call.count('经营类型', 1, 4, 'business_type') as BusinessType | undefined
  return type === 2 || type === 3 ? [2, 3] : [type ?? refuse('缺少商品类型')]
}

export function listTended(call: KeeperCall<{ keyword?: string; business_type?: number | string } & Paging>) {
  const keyword = call.text('keyword').replace(/[%_]/g, '')
  return call.pageOf(
    products, [{ shopId: call.tendedShop.id, type: typesOf(call), deletedAt: null }, keyword ? like(products.name, `%${keyword}%`) : undefined],
    '-id', tendedRecord,
  )
}

const tendedRecord = ({ id, name, pictures: [image = ''], price, listPrice, stock, onSale }: Product) =>
  ({ id, name, image, price: inYuan(price), sell_price: listPrice === undefined ? undefined : inYuan(listPrice), stock, status: onSale ? 1 : 0 })

export function deleteTended(call: KeeperCall<{ business_type?: number | string }>) {
  removeProduct(call, call.store.first(products, { id: call.pathId(), shopId: call.tendedShop.id, type: typesOf(call), deletedAt: null }) ?? refuse('商品不存在或已删除'))
}

export function createTended(call: KeeperCall<{ products?: unknown; business_type?: number | string; created_by_type?: number; created_by_id?: Id }>) {
  const rows = call.field('products')
  const [type] = typesOf(call)
  // A price that couldn't be read is the merchant's to say.
  const inMerchantWords = Array.isArray(rows)
    ? rows.map((row?: { price?: unknown; image?: unknown }) => ({ ...row, sell_price: row?.price || 0, price: undefined, market_price: undefined, cover_image: row?.image }))
    : rows
  return { success_count: createProducts(call, inMerchantWords, () => type) }
}
