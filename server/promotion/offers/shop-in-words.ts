/** All that may be told of a shop in its own name, for whoever writes a text for it. */
import { couponValueText } from '../../../src/shared/coupon'
import { yuanWords } from '../../billing/money/amounts'
import { products } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { couponValue, openCouponsOf, termsText } from '../coupons/record'

const MOST_GOODS = 12
const MOST_OFFERS = 3

/** Its open coupons, unless only some are meant. */
export function shopInWords(store: Store, { id: shopId, name, categoryName, address, hours, phone, intro, tags }: Shop, coupons = openCouponsOf(store, shopId)): string {
  const goods = store.all(products, { shopId, onSale: true, deletedAt: null }, { order: '-sales', limit: MOST_GOODS })
    .map(({ name, price, description }) => `${name}${yuanWords(price)}元${description && `（${description.slice(0, 60)}）`}`)
  const offers = coupons.slice(0, MOST_OFFERS)
    .map(coupon => `“${coupon.title}”${couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })}，${termsText(store, coupon)}`)
  const lines: [string, string | null | undefined][] = [
    ['店名', name], ['行业', categoryName], ['地址', address], ['营业时间', hours], ['电话', phone], ['介绍', intro],
    ['特点', tags.join('、')], ['在卖的，卖得多的在前', goods.join('；')], ['现在能领的券', offers.join('；')],
  ]
  return lines.filter(([, told]) => told).map(([called, told]) => `${called}：${told}`).join('\n')
}
