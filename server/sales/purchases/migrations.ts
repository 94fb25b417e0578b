import { withoutNotices } from '../../assistants/autopilot/rules'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { footprints } from '../footprints/tables'
import { recalculateAll } from './recalculate'
import { visits } from './tables'

export default {
  /** Sums were kept by adding to them, and began when somebody joined. */
  'purchases follow from their records': (store: Store) => withoutNotices(store, () => {
    // Who only stood at a counter left nothing else.
    for (const { shopId, memberId, lastAt } of store.all(footprints)) store.addOnce(visits, { shopId, memberId, day: dayOf(lastAt), stoodAt: lastAt })
    recalculateAll(store)
  }),
}
