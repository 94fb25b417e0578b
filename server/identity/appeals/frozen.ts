import type { MemberId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { type Freeze, freezes } from './tables'

/** Why a resident may claim no red packets, if so. */
export const freezeOf = (store: Store, memberId: MemberId): Freeze | undefined => store.first(freezes, { memberId, liftedAt: null })
export const isFrozen = (store: Store, memberId: MemberId) => freezeOf(store, memberId) !== undefined
