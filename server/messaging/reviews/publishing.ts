/** A review is seen by all after a while, or once somebody has looked at it. */
import type { Store } from '../../core/store'
import { statusOf } from '../community/review'
import { scoreShop } from '.'
import { type Review, reviews } from './tables'

const A_WHILE = 60_000

export const waiting = (store: Store) => store.all(reviews, { published: false })

/** Those that waited long enough, and hold no word that an operator wants to see first. */
export const publishDue = (store: Store) =>
  publish(store, ({ createdAt, content }) => Date.now() - Date.parse(createdAt) >= A_WHILE && statusOf(content) === 1)

/** Gives how many those were. */
export function publish(store: Store, isDue: (review: Review) => boolean): number {
  const due = waiting(store).filter(isDue)
  store.change(reviews, { id: due.map(({ id }) => id) }, { published: true })
  for (const shopId of new Set(due.map(review => review.shopId))) scoreShop(store, shopId)
  return due.length
}
