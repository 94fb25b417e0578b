/** All that one can buy at some shops, or in the district: products, and cards for several of them. */
import type { Shop } from '../../../catalog/shops/tables'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import { type Asker, districtOf } from '../asker'
import type { Goods } from '../hear/goods'

const DAYS = { day: 1, week: 7, month: 30, year: 365 }

export function goodsAt({ store, town, district }: Asker, named: Shop[] = []): Goods[] {
  const near = new Map((named.length ? named : town.shops.filter(shop => shop.open && districtOf(shop) === district)).map(({ id, name, tags }) => [id, `${name},${tags}`]))
  const goods = town.products.flatMap((product): Goods[] => near.has(product.shopId) ? [{ ...product, sells: near.get(product.shopId) }] : [])
  const cards = store.all(cardTemplates, { listed: true }).filter(card => near.has(card.shopId) && isOffered(store, card)).flatMap(({ name, price, uses, period, productId }): Goods[] => {
    const product = goods.find(({ id }) => id === productId)
    return product ? [{ ...product, name, price, specs: [], addons: [], card: { uses: uses ?? undefined, days: period && DAYS[period.unit] * period.count } }] : []
  })
  return [...goods, ...cards]
}
