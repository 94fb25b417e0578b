/** What residents say of shops and their products. */
import { area, get, post } from './area'
import { refuse, type Backend, type Call } from './call'
import { average, publishedReviews, reviewRecord } from './records'
import type { Review } from './town'

export const reviews = area({
  reviewBusiness: get(call => listReviews(call, askedReviews(call))),
  reviewBusinessList: get('/:id', call => listReviews(call, publishedReviews(call.store, call.pathId()))),
  reviewCreate: post('/submit', writeReview),
}, {
  'GET /api/review/agg/:id': summarize,
})

const DAY = 24 * 60 * 60 * 1000
const GOOD = 4
const SHOWN_TAGS = 10
const SCORES = [1, 2, 3, 4, 5]
const LONGEST = 500
const MOST_PICTURES = 9

/** Tags that name a complaint; all others are praise. */
const complaints = new Set(['排队久', '上菜慢', '偏咸', '迟到'])

const newestFirst = (a: Review, b: Review) => b.createdAt.localeCompare(a.createdAt)

function listReviews(call: Call, found: Review[]) {
  const page = call.page(found.sort(newestFirst))
  return { ...page, list: page.list.map(review => reviewRecord(call.store, review)) }
}

/** Of a product, of the asker himself, or of a shop. */
function askedReviews(call: Call): Review[] {
  const productId = call.number('product_id')
  const memberId = call.number('member_id')
  if (memberId && memberId !== call.member.id) refuse('只能查看自己的评价')
  const isAsked = (review: Review) =>
    productId ? review.productId === productId : memberId ? review.memberId === memberId : review.shopId === call.number('business_id')
  return call.town.reviews.filter(review => review.published && isAsked(review))
}

function writeReview(call: Call) {
  const { resident, store } = call
  const shop = store.find('shops', call.number('business_id')) ?? refuse('商家不存在')
  const product = store.find('products', call.number('product_id'))
  const booking = store.find('bookings', call.number('order_id'))
  if (product && product.shopId !== shop.id) refuse('商品不属于该商家')
  if (booking && booking.memberId !== resident.id) refuse('订单不属于当前会员')
  const score = call.number('score_overall') ?? 0
  if (!SCORES.includes(score)) refuse('请选择评分')
  const content = call.text('content')
  if (content.length > LONGEST) refuse(`评价不能超过${LONGEST}字`)
  const { id } = store.add('reviews', {
    shopId: shop.id, productId: product?.id, bookingId: booking?.id, memberId: resident.id, score, content,
    pictures: call.texts('images').slice(0, MOST_PICTURES),
    anonymous: false, tags: [], replies: [], published: false, createdAt: new Date().toISOString(),
  })
  return { review_id: id }
}

/** Lets everybody see the reviews that wait; gives how many those were. */
export function publishReviews({ store }: Backend): number {
  const waiting = store.town.reviews.filter(({ published }) => !published)
  for (const review of waiting) review.published = true
  return waiting.length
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
