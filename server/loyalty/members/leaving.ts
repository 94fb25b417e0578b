/** What a shop no longer knows of those who have left its club. Their cards, coupons and purchases stay. */
import { isNotNull, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { cards } from '../cards/tables'
import { dropLeaversTags } from '../member-tags/tags'
import { leaveShop } from './membership'
import { shopMembers } from './tables'

export function leaveForGood(store: Store, shopId: ShopId, memberId: MemberId) {
  leaveShop(store, shopId, memberId)
  forgetLeavers(store, { shopId, memberId })
}

const holdsCard = () => sql`exists (select 1 from ${cards} where ${cards.shopId} = ${shopMembers.shopId} and ${cards.memberId} = ${shopMembers.memberId}
  and coalesce(${cards.expiresAt}, '9') > ${new Date().toISOString()} and (${cards.kind} = 3 or ${cards.balance} > 0 or ${cards.usesLeft} > 0))`

/** The counter knows a card's holder by name: it goes with the last card that something is left on. */
export function forgetLeavers(store: Store, who: { shopId?: ShopId; memberId?: MemberId } = {}) {
  const hasLeft = isNotNull(shopMembers.leftAt)
  store.change(shopMembers, [who, hasLeft, isNotNull(shopMembers.birthday)], { birthday: null })
  store.change(shopMembers, [who, hasLeft, isNotNull(shopMembers.name), sql`not ${holdsCard()}`], { name: null })
  dropLeaversTags(store, who)
}
