import type { Store } from '../../core/store'
import { type Footprint, footprints } from './tables'

/** What a resident's visits at a shop come to; without any, nothing is left of him there. */
export function noteFootprint(store: Store, { memberId, shopId, ...sums }: Omit<Footprint, 'id'>) {
  if (!sums.visits) store.remove(footprints, { memberId, shopId })
  else if (!store.change(footprints, { memberId, shopId }, sums)) store.add(footprints, { memberId, shopId, ...sums })
}
