import type { Store } from '../../core/store'
import { scoreShop } from '.'
import { reviews } from './tables'

export default {
  /** Each of them counted, however many one person wrote. */
  'scores take the newest review of each person'(store: Store) {
    for (const { shopId } of store.db.selectDistinct({ shopId: reviews.shopId }).from(reviews).all()) scoreShop(store, shopId)
  },
}
