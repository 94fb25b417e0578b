/** What a merchant does with their products once they stand on the shelf. */
import { isDeepStrictEqual } from 'node:util'
import type { Id } from '../../../src/types/id'
import type { Yuan } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import { type Call, type KeeperCall, refuse, type Switch } from '../../core/call'
import { choiceOf } from '../../core/choices'
import { tellChange } from '../../messaging/operator-notices/changes'
import { typesOf } from './record'
import { sizesIn } from './sizes'
import { productCategories } from './tables'

/** The list of what a shop lives from holds its whole shelf: what stayed from a former trade would stand in no other. */
export function productsOfKind(call: KeeperCall<{ product_type?: string }>, kind = call.text('product_type')) {
  const { id: shopId, type } = call.tendedShop
  const types = choiceOf(typesOf, kind) ?? [type]
  return { shopId, deletedAt: null, ...!types.includes(type) && { type: types } }
}

export const findOwn = (call: KeeperCall<{ id?: Id }>): Product =>
  call.store.first(products, { id: call.number('id') ?? 0, shopId: call.tendedShop.id, deletedAt: null }) ?? refuse('商品不存在或已删除')

/** What a partner's employee does to a product that sells. */
function tellMerchant(call: KeeperCall, before: Product) {
  const now = call.store.find(products, before.id)!
  if (call.caller?.kind !== 'employee' || !before.onSale || isDeepStrictEqual(now, before)) return
  const change = now.deletedAt ? '已删除' : !now.onSale ? '已下架' : repriced(before, now).join('，') || '资料已修改'
  tellChange(call, before.shopId, `“${before.name}”${change}`)
}

/** Each size has a price of its own. */
function repriced(before: Product, now: Product): string[] {
  const pricesOf = ({ price, specs }: Product) => [{ name: '', price }, ...specs]
  return pricesOf(now).flatMap(({ name, price }) => {
    const was = pricesOf(before).find(size => size.name === name)?.price ?? price
    return was === price ? [] : `${name}的价格从¥${yuanWords(was)}改为¥${yuanWords(price)}`
  })
}

/** The state that is wanted; without it the other one than now. */
export function switchSale(call: KeeperCall<{ id?: Id; status?: Switch; product_type?: string }>) {
  const product = findOwn(call)
  const onSale = call.flag('status') ?? !product.onSale
  if (onSale && !product.onSale) mustPublish(call)
  call.store.change(products, product.id, { onSale })
  tellMerchant(call, product)
  return { status: onSale ? 1 : 0 }
}

function mustPublish(call: Call) {
  if (call.caller?.kind === 'employee') refuse('商品需由商家审核上架')
}

export const deleteProduct = (call: KeeperCall<{ id?: Id; product_type?: string }>) => removeProduct(call, findOwn(call))

export function removeProduct(call: KeeperCall, product: Product) {
  call.store.change(products, product.id, { onSale: false, deletedAt: new Date().toISOString() })
  tellMerchant(call, product)
}

interface ProductChanges {
  id?: Id
  sell_price?: Yuan
  price?: Yuan
  cover_image?: string
  status?: Switch
  name?: string
  description?: string
  unit?: string
  stock?: number
  category_id?: Id
  service_type?: number
  duration?: number
  spec_options?: unknown
  product_type?: string
}

/** Changes what the call names. Only specifications that it doesn't name are gone. */
export function updateProduct(call: KeeperCall<ProductChanges>) {
  const product = findOwn(call)
  const names = (field: string) => call.fields[field] !== undefined
  const price = call.fen('sell_price') ?? product.price
  const listPrice = names('price') ? call.fen('price') ?? price : product.listPrice ?? price
  const isService = product.type === 2 || product.type === 3
  const cover = call.picture('cover_image')
  const onSale = call.flag('status') ?? product.onSale
  if (onSale && !product.onSale) mustPublish(call)
  call.store.change(products, product.id, {
    price,
    onSale,
    listPrice: listPrice > price ? listPrice : null,
    ...names('name') && { name: call.text('name') || refuse('请填写名称') },
    ...names('description') && { description: call.text('description') },
    ...names('unit') && { unit: call.text('unit') },
    ...names('stock') && { stock: call.count('库存', 0, 1e6, 'stock') ?? null },
    ...names('category_id') && { category: categoryNamed(call) },
    ...names('cover_image') && { pictures: [cover, ...product.pictures.slice(1)].filter(Boolean) },
    ...isService ? serviceFields(call, product) : sizesIn(call.field('spec_options'), price, product),
  })
  tellMerchant(call, product)
}

function serviceFields(call: Call<{ service_type?: number; duration?: number }>, { duration, type }: Product): Partial<Product> {
  const place = call.number('service_type')
  return { duration: call.count('时长', 1, 24 * 60, 'duration') ?? duration, type: place === 2 || place === 3 ? place : type }
}

function categoryNamed(call: KeeperCall<{ category_id?: Id }>): string {
  const id = call.number('category_id')
  return id ? call.store.first(productCategories, { id, shopId: call.tendedShop.id })?.name ?? refuse('分类不存在，请重新选择') : ''
}
