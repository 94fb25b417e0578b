import type { Store } from '../store'
import { sampleTown } from './tables'

/** Whether the town began with the sample's people. Only there may anything be pretended: a login, a payment, a figure. On the phone it is `isSampleTown` in `utils/town`. */
export const isSampleTown = (store: Store) => store.has(sampleTown, [])
