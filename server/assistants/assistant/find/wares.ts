/** All that has a price, in one form: what shops sell, cards for several of it, and what neighbours do. */
import type { Fen, ShopId } from '../../../../src/types/numbers'
import { inFen } from '../../../billing/money/amounts'
import type { Product, ProductChoice } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import type { ServicePost } from '../../../messaging/community/tables'
import { type Asker, isIn } from '../asker'
import { type Count, inFigures, UNIT } from '../hear/counts'
import { productsLike } from './likely'
import { productsOf, shopOf, type Town } from './town'

export interface Ware extends Pick<Product, 'name' | 'price' | 'category' | 'type' | 'description' | 'detail' | 'tags' | 'tastes' | 'specs' | 'addons' | 'rankedSales'> {
  seller: string
  /** What kind of thing and of seller that is, in their own words. */
  sells: string
  shopId?: ShopId
  /** The product itself, or the one for which a card is. */
  product?: Product
  isCard?: true
  /** Its name in everyday words and figures: 小型犬洗澡 is 小型狗洗澡. */
  called: string
  /** It costs so much for each: 小时, 扇. */
  per?: string
}

/** "两碗粉加一个卤蛋" wants one egg, "都加个蛋" one for each. */
export type Extra = ProductChoice & { isOnce?: boolean }

/** A ware as somebody wants it. */
export interface Wanted extends Count {
  ware: Ware
  /** The kind that they chose: 大盒. */
  spec?: ProductChoice
  extras: Extra[]
  /** Where their words for it begin in the sentence. */
  at: number
  /** They named its kind alone. */
  isOfKind?: boolean
}

const PER = new RegExp(`每(${UNIT}|天)`)

const known = new WeakMap<Product, { shop: Shop; ware: Ware }>()

/** A city has too many products to put each into words at every question. */
export function wareOf(product: Product, shop: Shop): Ware {
  const last = known.get(product)
  if (last?.shop === shop) return last.ware
  const { id, name: seller, tags } = shop
  const sells = `${product.name},${product.category},${seller},${tags}`
  const ware = { ...product, product, shopId: id, seller, sells, called: inFigures(product.name), per: PER.exec(product.name)?.[1] }
  known.set(product, { shop, ware })
  return ware
}

const shelves = new WeakMap<readonly Product[], { shops: readonly Shop[]; district: string; wares: Ware[] }>()

/** All that open shops of the district sell; put together once, until something changes. */
function waresOf({ shops, products }: Town, district: string): Ware[] {
  const last = shelves.get(products)
  if (last?.shops === shops && last.district === district) return last.wares
  const wares = shops.filter(shop => shop.open && isIn(shop, district)).flatMap(shop => productsOf({ products }, shop.id).map(product => wareOf(product, shop)))
  shelves.set(products, { shops, district, wares })
  return wares
}

/** What these shops sell, or else all that are open in the district and have to do with what they say, with the cards for it. */
export function waresAt(asker: Asker, named: readonly Shop[] = [], text?: string): Ware[] {
  const { store, town, district } = asker
  const isHere = (shop: Shop) => named.length ? named.includes(shop) : shop.open && isIn(shop, district)
  const like = text === undefined ? town.products : productsLike(asker, text)
  const wares = like !== town.products ? like.flatMap(product => { const shop = shopOf(town, product.shopId); return shop && isHere(shop) ? [wareOf(product, shop)] : [] })
    : named.length ? named.flatMap(shop => productsOf(town, shop.id).map(product => wareOf(product, shop))) : waresOf(town, district)
  const cards = town.cards.flatMap((card): Ware[] => {
    const { name, price, productId, shopId } = card
    const [shop, product] = [shopOf(town, shopId), productsOf(town, shopId).find(({ id }) => id === productId)]
    if (!shop || !product || !isHere(shop) || !isOffered(store, card)) return []
    return [{ ...wareOf(product, shop), name, price, called: inFigures(name), specs: [], addons: [], isCard: true }]
  })
  return [...wares, ...cards]
}

const PRICE = /(\d+)元(?:\/([^起]+))?/

/** What a neighbour does for a price: "40元/小时". */
export function wareOfService({ title, priceText, description, tags, contactName, categoryName }: ServicePost): Ware | undefined {
  const [, price, per] = PRICE.exec(priceText) ?? []
  return price ? {
    name: title, price: inFen(Number(price)) as Fen, category: categoryName, type: 3, description, detail: '', tags, tastes: [], specs: [], addons: [], rankedSales: 0,
    seller: contactName, sells: [title, categoryName, contactName, ...tags].join(), called: inFigures(title), per: per === '餐' ? '顿' : per,
  } : undefined
}
