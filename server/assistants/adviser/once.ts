import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'

/** Many ask for the same while a question is answered: it is looked up once. Each answer has a shop record of its own, and forgets with it. */
export function once<Found, About extends unknown[]>(find: (store: Store, shop: Shop, ...about: About) => Found) {
  const known = new WeakMap<Shop, Map<string, Found>>()
  return (store: Store, shop: Shop, ...about: About): Found => {
    const found = known.get(shop) ?? new Map<string, Found>()
    known.set(shop, found)
    const name = JSON.stringify(about)
    if (!found.has(name)) found.set(name, find(store, shop, ...about))
    return found.get(name)!
  }
}
