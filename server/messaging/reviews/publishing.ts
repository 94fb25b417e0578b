/** A review is seen by all after a while, or once somebody has looked at it. */
import { gte, isNotNull, like, not, or, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import type { Backend } from '../../core/call'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { withSisters } from '../../identity/accounts/owners'
import { charged, payments } from '../../sales/payments/tables'
import { visits } from '../../sales/purchases/tables'
import { dropPictures } from '../../tools/uploads/dropping'
import { statusOf } from '../community/review'
import { scoreShop } from '.'
import { type Review, reviews } from './tables'

const A_WHILE = 60_000
const REAL = 1000
/** Whoever pays less from afar is no customer. */
const FEW_FEN = 100
const STRANGERS_A_WEEK = 3
const SEVERAL = 2

export const waiting = (store: Store) => store.all(reviews, { published: false, rejected: null })

/** Where its writer has got something: by an order, for a coupon, or for more than a few fen. */
export const customerOf = (store: Store, { memberId }: Review) => store.values(visits, 'shopId', [
  { memberId }, isNotNull(visits.gotAt), or(gte(visits.spent, FEW_FEN), like(visits.bought, '%"order-%'), sql`${visits.purchases} = 0`),
])

/** Any shop writes off orders of customers that it makes up. Whoever spent money there, and paid in the app at somebody else's or was at several others, is none of them. */
function known(store: Store, shopId: ShopId): SQL {
  const sisters = withSisters(store, shopId)
  const spentHere = sql`select coalesce(sum(${visits.spent}), 0) from ${visits} where ${visits.memberId} = ${reviews.memberId} and ${visits.shopId} = ${shopId}`
  const paidElsewhere = sql`select coalesce(sum(${charged}), 0) from ${payments} where ${payments.memberId} = ${reviews.memberId} and ${payments.state} = 'success' and ${payments.shopId} not in ${sisters}`
  const shopsElsewhere = sql`select count(distinct ${visits.shopId}) from ${visits} where ${visits.memberId} = ${reviews.memberId} and ${visits.spent} >= ${REAL} and ${visits.shopId} not in ${sisters}`
  return sql`((${spentHere}) >= ${REAL} and ((${paidElsewhere}) >= ${REAL} or (${shopsElsewhere}) >= ${SEVERAL}))`
}

/**
 * Of others, such as a new shop's first customers, some appear each week. The rest wait for the next one, or until an operator has looked at them.
 * Whoever has only bought elsewhere takes no place from the shop's own customers.
 */
function mayAppear(store: Store, review: Review): boolean {
  const { id, shopId } = review
  const isKnown = known(store, shopId)
  if (store.has(reviews, [{ id }, isKnown])) return true
  const weekAgo = new Date(Date.now() - 7 * DAY).toISOString()
  const appeared = store.all(reviews, [{ shopId, published: true }, gte(reviews.appearedAt, weekAgo), not(isKnown)])
  return (isOwn(store, review) ? appeared.filter(one => isOwn(store, one)) : appeared).length < STRANGERS_A_WEEK
}

const isOwn = (store: Store, review: Review) => customerOf(store, review).includes(review.shopId)

/**
 * Those that waited long enough, and that no operator wants to see first: for a word in them, or for who wrote them.
 * The shop's own customers stand before whoever has only bought elsewhere.
 */
export function publishDue(store: Store) {
  const due = waiting(store).filter(({ createdAt, content }) => Date.now() - Date.parse(createdAt) >= A_WHILE && statusOf(content) === 1)
  const own = due.filter(review => isOwn(store, review))
  const others = due.filter(review => !own.includes(review) && customerOf(store, review).length)
  for (const review of [...own, ...others]) {
    if (!mayAppear(store, review)) continue
    store.change(reviews, review.id, { appearedAt: new Date().toISOString() })
    publish(store, ({ id }) => id === review.id)
  }
}

/** Gives how many those were. */
export function publish(store: Store, isDue: (review: Review) => boolean): number {
  const due = waiting(store).filter(isDue)
  store.change(reviews, { id: due.map(({ id }) => id) }, { published: true })
  for (const shopId of new Set(due.map(review => review.shopId))) scoreShop(store, shopId)
  return due.length
}

/** The operator decides about one, whatever was decided before; with a reason it is taken back. Gives its words, who wrote them, and the reason before; nothing where there is none. */
export function decideReview(store: Store, id: number, rejected: string | null) {
  const review = store.find(reviews, id)
  if (!review) return undefined
  store.change(reviews, id, { rejected, published: review.published || rejected === null })
  scoreShop(store, review.shopId)
  return { words: review.content, memberId: review.memberId, before: review.rejected }
}

/** For good, with its pictures. */
export function removeReview(backend: Backend, id: number) {
  const review = backend.store.find(reviews, id)
  if (!review) return
  backend.store.remove(reviews, id)
  scoreShop(backend.store, review.shopId)
  dropPictures(backend, review.pictures)
}
