/** What residents say of shops and their products. */
import { area, get } from './area'
import type { Call } from './call'
import { average, publishedReviews, reviewRecord } from './records'
import type { Review } from './town'

export const reviews = area({
  reviewBusiness: get(listReviews),
}, {
  'GET /api/review/agg/:id': summarize,
})

const DAY = 24 * 60 * 60 * 1000
const GOOD = 4
const SHOWN_TAGS = 10

/** Tags that name a complaint; all others are praise. */
const complaints = new Set(['排队久', '上菜慢', '偏咸', '迟到'])

const newestFirst = (a: Review, b: Review) => b.createdAt.localeCompare(a.createdAt)

function listReviews(call: Call) {
  const shopId = call.number('business_id')
  const productId = call.number('product_id')
  const found = call.town.reviews
    .filter(review => review.published && (productId ? review.productId === productId : review.shopId === shopId))
    .sort(newestFirst)
  const page = call.page(found)
  return { ...page, list: page.list.map(review => reviewRecord(call.store, review)) }
}

function summarize(call: Call) {
  const reviews = publishedReviews(call.store, call.pathId())
  const scores = (part: 'score' | 'taste' | 'environment' | 'service') => average(reviews.flatMap(review => review[part] ?? []))
  return {
    review_count: reviews.length,
    score_overall: scores('score'),
    score_taste: scores('taste'),
    score_env: scores('environment'),
    score_service: scores('service'),
    good_rate: reviews.length ? reviews.filter(({ score }) => score >= GOOD).length / reviews.length : 0,
    review_30d: reviews.filter(({ createdAt }) => Date.parse(createdAt) > Date.now() - 30 * DAY).length,
    tag_top10: topTags(reviews),
  }
}

function topTags(reviews: Review[]) {
  const counts = new Map<string, number>()
  for (const tag of reviews.flatMap(({ tags }) => tags)) counts.set(tag, (counts.get(tag) ?? 0) + 1)
  return [...counts]
    .sort(([, a], [, b]) => b - a)
    .slice(0, SHOWN_TAGS)
    .map(([tag_name, count]) => ({ tag_name, count, tag_type: complaints.has(tag_name) ? 'negative' : 'positive' }))
}
