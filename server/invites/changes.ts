import type { MemberId, ShopId } from '../../src/types/numbers'
import { spentUntil } from '../purchases/sums'
import type { Store } from '../store'
import { promotions } from './tables'

/** What he had spent before a staff member brought him is none of their doing. */
export function renewSpentBefore(store: Store, shopId: ShopId, memberId: MemberId) {
  const promotion = store.first(promotions, { shopId, memberId })
  if (promotion) store.change(promotions, promotion.id, { spentBefore: spentUntil(store, shopId, memberId, promotion.at) })
}
