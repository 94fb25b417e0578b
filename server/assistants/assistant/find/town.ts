/** What the assistant knows: everything that anybody may see, but for posts whose author said no. */
import type { ShopId } from '../../../../src/types/numbers'
import { type Product, products } from '../../../catalog/products/tables'
import { type Shop, shops, technicians } from '../../../catalog/shops/tables'
import type { Row, Store } from '../../../core/store'
import { byId } from '../../../core/store/by-id'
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

/** One question looks for hundreds of them. */
export const shopOf = ({ shops }: Pick<Town, 'shops'>, shopId: ShopId | null | undefined): Shop | undefined => shopId ? byId(shops).get(shopId) : undefined

/** Rows by what they have in common. */
export function grouped<Key, Of>(rows: readonly Of[], keyOf: (row: Of) => Key): Map<Key, Of[]> {
  const groups = new Map<Key, Of[]>()
  for (const row of rows) {
    const others = groups.get(keyOf(row))
    if (others) others.push(row)
    else groups.set(keyOf(row), [row])
  }
  return groups
}

const known = new WeakMap<object, Map<unknown, unknown[]>>()

/** Parted once, for a town has many. */
function byShop<Of extends { shopId?: number | null }>(rows: readonly Of[]) {
  const groups = known.get(rows) ?? grouped<unknown, unknown>(rows, row => (row as Of).shopId)
  known.set(rows, groups)
  return groups as Map<Of['shopId'], Of[]>
}

/** Those of a shop. */
export const ofShop = <Of extends { shopId?: number | null }>(rows: readonly Of[], shopId: number): Of[] => byShop(rows).get(shopId) ?? []

/** What a shop sells. */
export const productsOf = ({ products }: Pick<Town, 'products'>, shopId: number): Product[] => ofShop(products, shopId)

/** What it says of itself in a word. Its best dish is none while it is off the shelf. */
export function tagsOf(shop: Shop, town: Town): string[] {
  const names = (products: readonly Product[]) => productsOf({ products }, shop.id).map(({ name }) => name)
  const [gone, sold] = [names(town.offSale), names(town.products)]
  return [...shop.tags, ...shop.profileTags].filter(tag => !gone.includes(tag) || sold.includes(tag))
}
