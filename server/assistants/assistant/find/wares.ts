/** All that has a price, in one form: what shops sell, cards for several of it, and what neighbours do. */
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { inFen } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import type { ServicePost } from '../../../messaging/community/tables'
import { type Asker, districtOf } from '../asker'
import { inFigures, UNIT } from '../hear/counts'

export interface Ware extends Pick<Product, 'name' | 'price' | 'category' | 'type' | 'description' | 'detail' | 'tags' | 'tastes' | 'specs' | 'addons' | 'sales'> {
  seller: string
  /** What kind of seller that is, in their own words. */
  sells: string
  shopId?: ShopId
  /** The product itself, or the one for which a card is. */
  product?: Product
  /** How often a card may be used; none where it holds for a time. */
  card?: { uses?: number; days?: number }
  /** Its name in everyday words and figures: 小型犬洗澡 is 小型狗洗澡. */
  called: string
  /** It costs so much for each: 小时, 扇. */
  per?: string
}

const known = new WeakMap<Product, Ware>()

/** A city has too many products to put each into words at every question. */
export function wareOf(product: Product, { id, name: seller, tags }: Shop): Ware {
  const last = known.get(product)
  const sells = `${seller},${tags}`
  if (last?.sells === sells) return last
  const ware = { ...product, product, shopId: id, seller, sells, called: inFigures(product.name), per: new RegExp(`每(${UNIT}|天)`).exec(product.name)?.[1] }
  known.set(product, ware)
  return ware
}

const DAYS = { day: 1, week: 7, month: 30, year: 365 }

/** What these shops sell, or else all that are open in the district. */
export function waresAt({ store, town, district }: Asker, named: readonly Shop[] = []): Ware[] {
  const shops = new Map((named.length ? named : town.shops.filter(shop => shop.open && districtOf(shop) === district)).map(shop => [shop.id, shop]))
  const wares = town.products.flatMap(product => shops.has(product.shopId) ? wareOf(product, shops.get(product.shopId)!) : [])
  const cards = store.all(cardTemplates, { listed: true }).filter(card => shops.has(card.shopId) && isOffered(store, card)).flatMap(({ name, price, uses, period, productId }): Ware[] => {
    const single = wares.find(({ product }) => product?.id === productId)
    return single ? [{ ...single, name, price, called: inFigures(name), specs: [], addons: [], card: { uses: uses ?? undefined, days: period && DAYS[period.unit] * period.count } }] : []
  })
  return [...wares, ...cards]
}

const PRICE = /(\d+)元(?:\/([^起]+))?/

/** What a neighbour does for a price: "40元/小时". */
export function wareOfService({ title, priceText, description, tags, contactName, categoryName }: ServicePost): Ware | undefined {
  const [, price, per] = PRICE.exec(priceText) ?? []
  return price ? {
    name: title, price: inFen(Number(price)) as Fen, category: categoryName, type: 3, description, detail: '', tags, tastes: [], specs: [], addons: [], sales: 0,
    seller: contactName, sells: tags.join(), called: inFigures(title), per: per === '餐' ? '顿' : per,
  } : undefined
}
