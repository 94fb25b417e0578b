import type { Id } from '../../../src/types/id'
import type { Yuan } from '../../../src/types/numbers'
import { type Product, products, USUAL_MINUTES } from '../../catalog/products/tables'
import type { BusinessType, Shop } from '../../catalog/shops/tables'
import { type Call, type KeeperCall, Refusal, refuse, type Switch, type Texts } from '../../core/call'
import { bindableCoupons } from '../../promotion/coupons/templates'
import { sizesIn } from './sizes'

const MOST_ROWS = 200

export interface NewProduct {
  sell_price?: Yuan
  price?: Yuan
  market_price?: Yuan
  /** The one in which it comes; several have their prices in the other field. */
  spec?: string
  spec_options?: unknown
  name: string
  cover_image?: Texts
  description?: string
  unit?: string
  stock?: Id
  taste_tags?: Texts
  duration?: Id
  service_area?: string
  coupon_id?: Id
  status?: Switch
}

/** Puts one thing on the shelf. An employee's waits there until its merchant puts it on sale, and so does what has no price yet. */
export function createProduct(call: KeeperCall<NewProduct>, shop: Shop, type: BusinessType): Product {
  const price = call.fen('sell_price', 'price') ?? refuse('请填写正确的价格')
  const listPrice = call.fen('market_price', 'price') ?? price
  const spec = call.text('spec')
  const isService = type === 2 || type === 3
  return call.store.add(products, {
    shopId: shop.id,
    type,
    name: call.text('name') || refuse('请填写名称'),
    price,
    listPrice: listPrice > price ? listPrice : undefined,
    pictures: call.pictures('cover_image'),
    description: call.text('description'),
    unit: call.text('unit'),
    ...sizesIn(call.field('spec_options') ?? (spec ? [{ name: '规格', values: [spec] }] : undefined), price),
    stock: call.count('库存', 0, 1e6, 'stock'),
    tastes: call.texts('taste_tags'),
    duration: isService ? call.count('时长', 1, 24 * 60, 'duration') ?? USUAL_MINUTES : undefined,
    serviceArea: call.text('service_area'),
    giftCouponId: giftOf(call, shop),
    onSale: call.caller?.kind !== 'employee' && call.flag('status') !== false && price > 0,
  })
}

/** All rows or none; the refusal names the row. */
export function createProducts(call: KeeperCall, rows: unknown, type: (shop: Shop) => BusinessType): number {
  if (!Array.isArray(rows) || !rows.length) refuse('没有可创建的商品')
  if (rows.length > MOST_ROWS) refuse(`一次最多创建${MOST_ROWS}个`)
  const shop = call.tendedShop
  rows.forEach((row, index) => {
    const line = call.with<NewProduct>(row)
    try {
      createProduct(line, shop, type(shop))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      const name = line.text('name')
      refuse(`第${index + 1}个${name && `「${name}」`}：${error.message}`)
    }
  })
  return rows.length
}

function giftOf(call: Call<{ coupon_id?: Id }>, shop: Shop): number | undefined {
  const couponId = call.number('coupon_id')
  if (!couponId) return undefined
  return bindableCoupons(call.store, shop).some(({ id }) => id === couponId) ? couponId : refuse('优惠券已下架或已领完，请重新选择')
}
