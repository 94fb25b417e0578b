import type { Store } from '../store'
import { type Freeze, freezes } from './tables'

/** Why a resident may claim no red packets, if so. */
export const freezeOf = (store: Store, memberId: number): Freeze | undefined => store.first(freezes, { memberId, liftedAt: null })
export const isFrozen = (store: Store, memberId: number) => freezeOf(store, memberId) !== undefined
