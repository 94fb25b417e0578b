/** What the shop usually sells and brings: from this follows what a coupon may give away, and what goes together. */
import { type Product, products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { averageSale, shopFigures } from '../../../sales/figures'
import type { Question } from '../question'

/** What is on sale, the best first. */
export const onShelf = ({ store, shop }: Pick<Question, 'store' | 'shop'>): Product[] =>
  store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' })

export const bestOf = (asked: Pick<Question, 'store' | 'shop'>): string => onShelf(asked)[0]?.name ?? '招牌'
export const bestTwo = (asked: Question): string => onShelf(asked).slice(0, 2).map(({ name }) => name).join('和') || '卖得好的两样'

/** From a little above what is spent now: it makes people add one thing. */
export function couponFor({ store, shop }: Question): string {
  const usual = averageSale(shopFigures(store, shop.id, dayAfter(dayOf(), -28), dayAfter(dayOf(), -1)))
  const least = Math.max(10, Math.ceil(usual * 1.2 / 500) * 5)
  return `“满${least}减${Math.max(2, Math.round(least / 10))}”的券`
}
