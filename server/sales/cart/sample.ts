import type { Store } from '../../core/store'
import { cartLines } from './tables'

export const after = ['shops']

/** The sample resident has looked around in three shops. */
export default function fill(store: Store) {
  for (const [productId, quantity] of [[1501, 1], [1504, 2], [1603, 1], [1005, 2]]) store.add(cartLines, { memberId: 1, productId, quantity })
}
