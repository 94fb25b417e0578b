/** What the assistant knows: everything that anybody may see, but for posts whose author said no. */
import { type Post, posts, type ServicePost, services } from '../community/tables'
import { type Product, products } from '../products/tables'
import { type Shop, shops } from '../shops/tables'
import type { Store } from '../store'

export interface Town { shops: readonly Shop[]; products: readonly Product[]; services: readonly ServicePost[]; posts: readonly Post[] }

export const townOf = (store: Store): Town =>
  ({
    shops: store.kept(shops), products: store.kept(products, { onSale: true }), services: store.kept(services, { status: 1 }),
    posts: store.kept(posts, { status: 1, isPrivate: false }),
  })

const shelves = new WeakMap<readonly Product[], Map<number, Product[]>>()

/** What a shop sells; sorted by shop once, for a town has many. */
export function productsOf({ products }: Pick<Town, 'products'>, shopId: number): Product[] {
  const known = shelves.get(products) ?? new Map<number, Product[]>()
  if (!shelves.has(products)) {
    for (const product of products) known.set(product.shopId, [...known.get(product.shopId) ?? [], product])
    shelves.set(products, known)
  }
  return known.get(shopId) ?? []
}
