import type { Store } from '../../core/store'
import { indexShop } from '.'
import { searchProfiles } from './tables'

export default {
  /** What merchants tick had other words in the search, and their stories weren't there. */
  'shops found by what their profiles say': (store: Store) => {
    for (const { shopId } of store.all(searchProfiles)) indexShop(store, { id: shopId })
  },
}
