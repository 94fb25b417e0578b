import { withoutNotices } from '../../assistants/autopilot/rules'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { namePayments } from '../bookkeeping/entering'
import { ledgerEntries } from '../bookkeeping/tables'
import { footprints } from '../footprints/tables'
import { payments } from '../payments/tables'
import { ordersPaidBy } from './list'
import { recalculateAll } from './recalculate'
import { visits } from './tables'

export default {
  /** Sums were kept by adding to them, and began when somebody joined. */
  'purchases follow from their records': (store: Store) => withoutNotices(store, () => {
    // Who only stood at a counter left nothing else.
    for (const { shopId, memberId, lastAt } of store.all(footprints)) store.addOnce(visits, { shopId, memberId, day: dayOf(lastAt), stoodAt: lastAt })
    recalculateAll(store)
  }),
  /** An order that was paid on another day counted twice, and one that was written off later had no name in the shop's book. */
  'a purchase may be paid on another day': (store: Store) => withoutNotices(store, () => {
    recalculateAll(store)
    for (const { sourceId } of store.all(ledgerEntries, { source: 'payment', state: 'pending' })) {
      for (const order of ordersPaidBy(store, store.find(payments, sourceId)!)) namePayments(store, order)
    }
  }),
}
