/** A review is seen by all after a while, or once somebody has looked at it. */
import { isNotNull } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { visits } from '../../sales/purchases/tables'
import { statusOf } from '../community/review'
import { scoreShop } from '.'
import { type Review, reviews } from './tables'

const A_WHILE = 60_000

export const waiting = (store: Store) => store.all(reviews, { published: false, rejected: null })

/** Somebody makes up ten accounts to sink a shop, but not ten customers: whoever got something anywhere in the town is one. */
export const isByCustomer = (store: Store, { memberId }: Review) => store.has(visits, [{ memberId }, isNotNull(visits.gotAt)])

/** Those that waited long enough, and that no operator wants to see first: for a word in them, or for who wrote them. */
export const publishDue = (store: Store) =>
  publish(store, review => Date.now() - Date.parse(review.createdAt) >= A_WHILE && statusOf(review.content) === 1 && isByCustomer(store, review))

/** Gives how many those were. */
export function publish(store: Store, isDue: (review: Review) => boolean): number {
  const due = waiting(store).filter(isDue)
  store.change(reviews, { id: due.map(({ id }) => id) }, { published: true })
  for (const shopId of new Set(due.map(review => review.shopId))) scoreShop(store, shopId)
  return due.length
}

/** The operator decides about one, whatever was decided before; with a reason it is taken back. Gives nothing where there is no such review. */
export function decideReview(store: Store, id: number, rejected: string | null): Review | undefined {
  const review = store.find(reviews, id)
  if (!review) return undefined
  store.change(reviews, id, { rejected, published: review.published || rejected === null })
  scoreShop(store, review.shopId)
  return review
}
