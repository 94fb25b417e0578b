import type { Store } from '../../core/store'
import { members, merchants } from './tables'

export default {
  /** Until then a shop's password opened its owner's private login too, on any phone. */
  'owners log in by themselves': (store: Store) => {
    const owners = store.all(merchants).flatMap(({ memberId }) => memberId ?? [])
    store.change(members, { id: owners }, { passwordChange: { at: Date.now() / 1000 } })
  },
}
