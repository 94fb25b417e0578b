/** What residents say of shops and their products. */
import { type Column, sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { noteCalculated } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { Store, Where } from '../../core/store'
import { DAY } from '../../core/town-time'
import { ownsShop } from '../../identity/accounts/owners'
import { orders } from '../../sales/orders/tables'
import { reviewRecord } from './record'
import { ofProduct, ofShop, reviews } from './tables'

declare module '../../core/calls' { interface Areas { review: typeof reviewAnswers } }
export const reviewAnswers = area({
  reviewBusiness: get((call: Call<{ product_id?: Id; member_id?: MemberId | string; business_id?: ShopId | string; sort?: string } & Paging>) => listReviews(call, askedReviews(call))),
  reviewBusinessList: get('/:id', (call: Call<Paging>) => listReviews(call, ofShop(call.pathId()))),
  reviewCreate: post('/submit', writeReview),
  reviewSummary: get('/:id', summarize),
})

const GOOD = 4
const SHOWN_TAGS = 10
const SCORES = [1, 2, 3, 4, 5]
const LONGEST = 500
const MOST_PICTURES = 9
const REVIEWS_AN_HOUR = 20

/** Tags that name a complaint; all others are praise. */
const complaints = new Set(['排队久', '上菜慢', '偏咸', '迟到'])

const listReviews = (call: Call<Paging>, asked: Where<typeof reviews>) =>
  call.pageOf(reviews, asked, ['-createdAt', '-id'], review => reviewRecord(call.store, review))

/** Of a product, of the asker themselves, or of a shop. They also see their own that wait. */
function askedReviews(call: Call<{ product_id?: Id; member_id?: MemberId | string; business_id?: ShopId | string }>): Where<typeof reviews> {
  const productId = call.number('product_id')
  const memberId = call.number('member_id')
  if (memberId && memberId !== call.member.id) refuse('只能查看自己的评价')
  if (memberId && !productId) return { memberId }
  return productId ? ofProduct(productId) : ofShop(call.number('business_id'))
}

interface NewReview {
  business_id?: ShopId | string
  product_id?: Id
  order_id?: Id
  score_overall?: number
  content?: string
  images?: string[]
}

function writeReview(call: Call<NewReview>) {
  const { resident, store } = call
  const shop = store.find(shops, call.number('business_id')) ?? refuse('商家不存在')
  const product = store.find(products, call.number('product_id'))
  const order = store.find(orders, call.number('order_id'))
  if (ownsShop(store, resident.id, shop.id)) refuse('不能评价自己的店铺')
  if (product && product.shopId !== shop.id) refuse('商品不属于该商家')
  if (order && order.memberId !== resident.id) refuse('订单不属于当前会员')
  const score = call.number('score_overall') ?? 0
  if (!SCORES.includes(score)) refuse('请选择评分')
  const content = call.text('content')
  if (content.length > LONGEST) refuse(`评价不能超过${LONGEST}字`)
  call.limitLogin('reviews', REVIEWS_AN_HOUR)
  const { id } = store.add(reviews, {
    shopId: shop.id, productId: product?.id, orderId: order?.id, memberId: resident.id, score, content,
    pictures: call.pictures('images').slice(0, MOST_PICTURES),
  })
  return { review_id: id }
}

/** Brings the score up to date that the shop's own record carries. */
export function scoreShop(store: Store, shopId: ShopId) {
  const { count, score } = averagesOf(store, shopId)
  noteCalculated(store, shopId, { score, reviewCount: count })
}

/** Reckoned within the database, however many there are. */
function averagesOf(store: Store, shopId: ShopId) {
  const average = (column: Column) => sql<number>`round(coalesce(avg(${column}), 0), 1)`
  return store.db.select({
    count: sql<number>`count(*)`,
    good: sql<number>`coalesce(avg(${reviews.score} >= ${GOOD}), 0)`,
    recent: sql<number>`coalesce(sum(${reviews.createdAt} >= ${new Date(Date.now() - 30 * DAY).toISOString()}), 0)`,
    score: average(reviews.score), taste: average(reviews.taste), environment: average(reviews.environment), service: average(reviews.service),
  }).from(reviews).where(ofShop(shopId)).get()!
}

function summarize(call: Call) {
  const shopId = call.pathId()
  const { count, good, recent, score, taste, environment, service } = averagesOf(call.store, shopId)
  return {
    review_count: count,
    score_overall: score,
    score_taste: taste,
    score_env: environment,
    score_service: service,
    good_rate: good,
    review_30d: recent,
    tag_top10: topTags(call.store, shopId),
  }
}

/** What people praise, the most frequent first. */
export const praiseOf = (store: Store, shopId: ShopId) =>
  topTags(store, shopId).filter(({ tag_type }) => tag_type === 'positive').map(({ tag_name }) => tag_name)

function topTags({ db }: Store, shopId: ShopId) {
  const tags = db.all<{ tag_name: string; count: number }>(sql`
    select tag.value as tag_name, count(*) as count from ${reviews}, json_each(${reviews.tags}) as tag
    where ${ofShop(shopId)} group by tag.value order by count desc, min(${reviews.id}) limit ${SHOWN_TAGS}`)
  return tags.map(tag => ({ ...tag, tag_type: complaints.has(tag.tag_name) ? 'negative' : 'positive' }))
}
