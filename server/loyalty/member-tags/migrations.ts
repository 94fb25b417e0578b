import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { addRuleTags } from './tags'

export default {
  /** A shop had them only once its merchant had let the AI tag their members. */
  'tags by rule for all shops': (store: Store) => {
    for (const { id } of store.all(shops)) addRuleTags(store, id)
  },
}
