import { noteCalculated } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { indexShop, withoutSettings } from '.'
import { perHead } from './form'
import { searchProfiles } from './tables'

export default {
  /** What merchants tick had other words in the search, and their stories weren't there. */
  'shops found by what their profiles say': (store: Store) => {
    for (const { shopId } of store.all(searchProfiles)) indexShop(store, { id: shopId })
  },
  /** They held hours, address and phone as those were when the profile was filled. */
  'profiles that follow the shop’s settings': (store: Store) => {
    for (const { id, shopId, profile } of store.all(searchProfiles)) {
      const shop = store.find(shops, shopId)
      if (shop) store.change(searchProfiles, id, { profile: withoutSettings(profile, shop) })
    }
  },
  'what residents read of the profiles': (store: Store) => {
    for (const { shopId, profile } of store.all(searchProfiles)) {
      const averageSpend = perHead(profile)
      if (averageSpend) noteCalculated(store, shopId, { averageSpend })
      indexShop(store, { id: shopId })
    }
  },
}
