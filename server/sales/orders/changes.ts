/** What others change of an order. */
import type { MemberId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { orders } from './tables'

/** The member's number is another now, or none: the shop would call nobody about what it still has to do for them, or somebody else. */
export function renewContact(store: Store, memberId: MemberId, before: string, phone: string | undefined) {
  store.change(orders, { memberId, phone: before, state: 'booked' }, { phone: phone ?? null })
}
