import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'

/** Many ask for the same while a question is answered: it is looked up once. Each answer has a shop record of its own, and forgets with it. */
export function once<Found>(find: (store: Store, shop: Shop, text: string) => Found) {
  const known = new WeakMap<Shop, Map<string, Found>>()
  return (store: Store, shop: Shop, text = ''): Found => {
    const found = known.get(shop) ?? new Map<string, Found>()
    known.set(shop, found)
    if (!found.has(text)) found.set(text, find(store, shop, text))
    return found.get(text)!
  }
}
