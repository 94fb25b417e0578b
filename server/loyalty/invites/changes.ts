import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { spentUntil } from '../../sales/purchases/sums'
import { promotions } from './tables'

/** What he had spent before a staff member brought him is none of their doing. */
export function renewSpentBefore(store: Store, shopId: ShopId, memberId: MemberId) {
  const promotion = store.first(promotions, { shopId, memberId })
  if (promotion) store.change(promotions, promotion.id, { spentBefore: spentUntil(store, shopId, memberId, promotion.at) })
}
