import type { Store } from '../store'
import { shopCategories } from './categories'
import { shops } from './tables'

export default {
  /** The categories got other ids, and one another name. */
  'shop categories by name': (store: Store) => {
    store.change(shops, { categoryName: '生活服务' }, { categoryName: '本地服务' })
    for (const { id, name } of shopCategories) store.change(shops, { categoryName: name }, { categoryId: id })
  },
}
