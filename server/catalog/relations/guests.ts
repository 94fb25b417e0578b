import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { keepFirst } from '.'

export default (store: Store, _: Member, member: Member) => keepFirst(store, member.id)
