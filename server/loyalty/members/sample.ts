import type { MemberId, ShopId } from '../../../src/types/numbers'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { shopMembers } from './tables'

export const after = ['accounts']

/** Who has joined which shop. */
const joined: [memberId: MemberId, shopId: ShopId][] = [[1, 7], [1, 25], [3, 1], [5, 1], [6, 15], [4, 1], [9, 15], [8, 25]]

/** Every third keeps their number to themselves. */
export const phoneSharedBy = (store: Store, memberId: MemberId) => memberId % 3 ? store.find(members, memberId)?.phone : undefined

export default function fill(store: Store) {
  joined.forEach(([memberId, shopId], index) => store.add(shopMembers, { memberId, shopId, phone: phoneSharedBy(store, memberId), joinedAt: daysAgo(30 + 20 * index) }))
}
