import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { productCategories } from './tables'

export const after = ['shops']

/** Every shop sorts its products already. */
export default function fill(store: Store) {
  for (const { shopId, category: name } of store.all(products)) {
    store.addOnce(productCategories, { shopId, name, sortOrder: store.count(productCategories, { shopId }) + 1 })
  }
}
