import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { countFans } from '.'
import { relations } from './tables'

export const after = ['shops']

/** Who follows and who likes each shop. */
const fans: Record<number, { follow: number[]; like: number[] }> = {
  1: { follow: [3, 4, 5, 6, 7, 8, 10], like: [3, 5, 7, 8, 9] },
  2: { follow: [3, 6], like: [4, 6] },
  3: { follow: [5, 9], like: [5, 7, 9] },
  5: { follow: [7, 10], like: [3, 7, 10] },
  7: { follow: [1, 5, 8], like: [1, 5] },
  13: { follow: [8], like: [4, 8] },
  15: { follow: [4, 6], like: [6] },
  20: { follow: [1], like: [1, 7] },
  23: { follow: [3, 5, 9], like: [3] },
  25: { follow: [1, 9], like: [1, 4, 9] },
  31: { follow: [6], like: [6, 10] },
}

export default function fill(store: Store) {
  let age = 2
  for (const [shopId, fansOf] of Object.entries(fans)) {
    for (const kind of ['follow', 'like'] as const) {
      for (const memberId of fansOf[kind]) store.add(relations, { shopId: Number(shopId), memberId, kind, at: daysAgo(age++) })
    }
    countFans(store, Number(shopId))
  }
}
