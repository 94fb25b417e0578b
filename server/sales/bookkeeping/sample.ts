import { lt } from 'drizzle-orm'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { ledgerEntries } from './tables'

export const after = ['sample-past', 'products']

/** One merchant keeps their book: only the last two days' sums still wait. */
export default function fill(store: Store) {
  const before = lt(ledgerEntries.at, daysAgo(2))
  store.change(ledgerEntries, [{ shopId: 1, state: 'pending' }, before], { state: 'confirmed', name: '堂食' })
}
