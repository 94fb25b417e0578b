import type { Membership, Relation } from '../town'
import { daysAgo } from './dates'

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

export const sampleRelations = (): Relation[] => Object.entries(fans)
  .flatMap(([shopId, { follow, like }]) => [
    ...follow.map(memberId => ({ shopId: Number(shopId), memberId, kind: 'follow' as const })),
    ...like.map(memberId => ({ shopId: Number(shopId), memberId, kind: 'like' as const })),
  ])
  .map((relation, index) => ({ ...relation, id: index + 1, at: daysAgo(index + 2) }))

export const sampleMemberships = (): Membership[] =>
  [[1, 7], [1, 25], [3, 1], [5, 1], [6, 15]].map(([memberId, shopId], index) => ({ id: index + 1, memberId, shopId, joinedAt: daysAgo(30 + 20 * index) }))
