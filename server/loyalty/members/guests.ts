import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { leaveShop } from './membership'
import { shopMembers } from './tables'

/** Where both were members, the shop would count one person twice. */
export default function leaveDoubles(store: Store, guest: Member) {
  for (const { shopId } of store.all(shopMembers, { memberId: guest.id, leftAt: null })) leaveShop(store, shopId, guest.id)
}
