import type { Store } from '../../core/store'
import { moves, type WalletKind } from './tables'

const before = 'platform' as WalletKind

export default {
  /** They were called the platform, as were the phone and other services. */
  'the ledger knows the operator': (store: Store) => {
    store.change(moves, { purse: before }, { purse: 'operator' })
    store.change(moves, { otherPurse: before }, { otherPurse: 'operator' })
    store.change(moves, { reason: 'platform-order' }, { reason: 'operator-order' })
  },
}
