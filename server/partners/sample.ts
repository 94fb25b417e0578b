import type { Store } from '../store'
import { assignments } from './tables'

export const after = ['accounts', 'shops']

/** One shop of each kind: milk tea, goods, hair, and cleaning at home. */
export default function fill(store: Store) {
  for (const shopId of [1, 15, 23, 31]) store.add(assignments, { employeeId: 1, shopId })
}
