import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { footprints } from '../footprints/tables'
import { joinVisits } from './recalculate'
import { visits } from './tables'

/** Both are recalculated from what has gone over. */
export const apart = [visits, footprints]

export default (store: Store, guest: Member, member: Member) => joinVisits(store, guest.id, member.id)
