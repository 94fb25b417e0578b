/** What a shop no longer knows of those who have left its club. Their cards, coupons and purchases stay. */
import { isNotNull } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { goodCards } from '../cards/trades'
import { dropLeaversTags } from '../member-tags/tags'
import { leaveShop } from './membership'
import { shopMembers } from './tables'

export function leaveForGood(store: Store, shopId: ShopId, memberId: MemberId) {
  leaveShop(store, shopId, memberId)
  forgetLeavers(store, { shopId, memberId })
}

/** The counter knows a card's holder by name: it goes with the last card that something is left on. */
export function forgetLeavers(store: Store, who: { shopId?: ShopId; memberId?: MemberId } = {}) {
  const hasLeft = isNotNull(shopMembers.leftAt)
  store.change(shopMembers, [who, hasLeft, isNotNull(shopMembers.birthday)], { birthday: null })
  for (const { id, shopId, memberId } of store.all(shopMembers, [who, hasLeft, isNotNull(shopMembers.name)])) {
    if (!goodCards(store, { shopId, memberId }).length) store.change(shopMembers, id, { name: null })
  }
  dropLeaversTags(store, who)
}
