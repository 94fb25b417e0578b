import { segments } from '../customers/standing'
import { shopMembers } from '../members/tables'
import type { Store } from '../store'
import { segmentMarks } from './tables'

export const after = ['sample-past']

/** Some members of one shop stood elsewhere before. */
export default function fill(store: Store) {
  store.all(shopMembers, { shopId: 1, leftAt: null }, { limit: 6 }).forEach(({ memberId }, index) => store.add(segmentMarks, { shopId: 1, memberId, segment: segments[index + 1] }))
}
