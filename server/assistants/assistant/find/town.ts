/** What the assistant knows: everything that anybody may see, but for posts whose author said no. */
import type { ShopId } from '../../../../src/types/numbers'
import { type Product, products } from '../../../catalog/products/tables'
import { type Shop, shops, technicians } from '../../../catalog/shops/tables'
import type { Row, Store } from '../../../core/store'
import { type CardTemplate, cardTemplates } from '../../../loyalty/cards/tables'
import { type RechargePlan, rechargePlans } from '../../../loyalty/recharge-plans/tables'
import { type Post, posts, type ServicePost, services } from '../../../messaging/community/tables'

export interface Town {
  shops: readonly Shop[]
  products: readonly Product[]
  /** What can't be had for now, or any more. */
  offSale: readonly Product[]
  services: readonly ServicePost[]
  posts: readonly Post[]
  /** Who works in the shops, and the cards that these sell. */
  people: readonly Row<typeof technicians>[]
  cards: readonly CardTemplate[]
  plans: readonly RechargePlan[]
}

/** Where one eats a whole meal, and not a single thing; and all places where one eats or drinks. */
export const MEALS = 17
export const FOOD = [MEALS, 18, 19]

export const townOf = (store: Store): Town =>
  ({
    shops: store.kept(shops, { closed: false }), products: store.kept(products, { onSale: true }), offSale: store.kept(products, { onSale: false }),
    services: store.kept(services, { status: 1 }), posts: store.kept(posts, { status: 1, isPrivate: false }),
    people: store.kept(technicians), cards: store.kept(cardTemplates, { listed: true }), plans: store.kept(rechargePlans, { enabled: true }),
  })

const places = new WeakMap<readonly Shop[], Map<ShopId | undefined, Shop>>()

/** One question looks for hundreds of them. */
export function shopOf({ shops }: Pick<Town, 'shops'>, shopId: ShopId | undefined): Shop | undefined {
  const known = places.get(shops) ?? new Map(shops.map(shop => [shop.id, shop]))
  places.set(shops, known)
  return known.get(shopId)
}

const shelves = new WeakMap<readonly Product[], Map<number, Product[]>>()

/** What a shop sells; sorted by shop once, for a town has many. */
export function productsOf({ products }: Pick<Town, 'products'>, shopId: number): Product[] {
  const known = shelves.get(products) ?? new Map<number, Product[]>()
  if (!shelves.has(products)) {
    for (const product of products) {
      const own = known.get(product.shopId)
      if (own) own.push(product)
      else known.set(product.shopId, [product])
    }
    shelves.set(products, known)
  }
  return known.get(shopId) ?? []
}

/** What it says of itself in a word. Its best dish is none while it is off the shelf. */
export function tagsOf(shop: Shop, town: Town): string[] {
  const names = (products: readonly Product[]) => productsOf({ products }, shop.id).map(({ name }) => name)
  const [gone, sold] = [names(town.offSale), names(town.products)]
  return [...shop.tags, ...shop.profileTags].filter(tag => !gone.includes(tag) || sold.includes(tag))
}
