/** Which offers suit whom, and why: plain rules on what is near, what he likes and what others take. */
import { distanceText } from '../../src/utils/format'
import { refuse, type Call } from '../call'
import { claimsOf, couponRecord, isClaimable } from '../coupons/record'
import { claims, coupons, type Coupon } from '../coupons/tables'
import { placeOf } from '../geography/place'
import { shopMembers } from '../members/tables'
import { relations } from '../relations/tables'
import { shops } from '../shops/tables'
import { DAY, dayOf, startOf } from '../town-time'
import { plazaCoupons } from './plaza'

type Reason = 'distance' | 'category_match' | 'popularity' | 'recency' | 'redpacket'
type Suited = ReturnType<typeof judge>

/** Farther away, a shop's nearness counts for nothing. */
const FAR = 5000
const NEW_FOR = 10 * DAY

const orders: Record<string, (offer: Suited) => number> = {
  recommend: ({ score }) => -score,
  nearby: ({ record }) => record.distance ?? Infinity,
  hot: ({ takers }) => -takers,
}

/** The best first. */
export function suitedOffers(call: Call, order = 'recommend'): Suited[] {
  const rank = orders[order] ?? orders.recommend
  return offersFor(call).map(judgeFor(call)).sort((a, b) => rank(a) - rank(b) || a.record.id - b.record.id)
}

export function listSuited(call: Call) {
  const page = call.page(suitedOffers(call, call.text('type')))
  return {
    ...page,
    list: page.list.map(({ record, reason, score }) => ({ ...record, couponId: record.id, couponRecordId: record.id, primaryReason: reason, matchScore: score })),
  }
}

/** What he claims today keeps its place, marked: the next page would skip an offer otherwise. */
function offersFor({ store, maybeMember }: Call): Coupon[] {
  const today = maybeMember ? store.all(claims, { memberId: maybeMember.id }).filter(({ claimedAt }) => claimedAt >= startOf(dayOf())) : []
  const claimedToday = new Set(today.map(({ couponId }) => couponId))
  return plazaCoupons(store)
    .filter(coupon => claimedToday.has(coupon.id) || isClaimable(coupon) && !claimsOf(store, coupon, maybeMember))
}

export function explainOffer(call: Call) {
  const coupon = call.store.find(coupons, call.number('coupon_id'))
  if (!coupon?.plaza) refuse('优惠不存在')
  const suited = judgeFor(call)(coupon)
  const { record, score } = suited
  const shop = call.store.find(shops, coupon.shopId)
  return {
    ...record,
    discount_amount: record.discount_value,
    min_consume: record.min_amount,
    match_reason: reasonText(suited),
    match_score: score,
    merchant_address: shop?.address ?? '',
    expire_at: record.valid_end,
    use_time: shop?.hours ?? '',
    use_scope: shop ? '全店通用' : '全城商家通用',
    stackable: false,
  }
}

export function reasonText({ record, reason, takers }: Suited): string {
  const texts: Record<Reason, string> = {
    distance: `离您只有${distanceText(record.distance ?? 0)}，顺路就能用上`,
    category_match: `您常去${record.category_name}的店，这家也值得一试`,
    popularity: `已有${takers}人领取，是大家都在用的优惠`,
    recency: '刚刚上新，名额还多',
    redpacket: '领取后直接进余额，付款时就能抵扣',
  }
  return texts[reason]
}

/** Prepares what holds for all offers of one asker. */
function judgeFor(call: Call) {
  const liked = likedCategories(call)
  return (coupon: Coupon) => judge(call, coupon, liked)
}

function judge(call: Call, coupon: Coupon, liked: Set<number>) {
  const { store, maybeMember: member } = call
  const record = couponRecord(store, coupon, member, placeOf(call))
  const shop = store.find(shops, coupon.shopId)
  // His own claim must not move the offer under his finger.
  const takers = coupon.claimed - claimsOf(store, coupon, member)
  const weights: Record<Reason, number> = {
    distance: record.distance === undefined ? 0 : 20 * (1 - Math.min(1, record.distance / FAR)),
    category_match: shop && liked.has(shop.categoryId) ? 14 : 0,
    popularity: 12 * takers / (takers + 300),
    recency: Date.now() - Date.parse(coupon.createdAt) < NEW_FOR ? 8 : 0,
    redpacket: coupon.kind === 5 ? 10 : 0,
  }
  const [reason] = Object.entries(weights).sort(([, a], [, b]) => b - a)[0] as [Reason, number]
  const score = 50 + Math.round(Object.values(weights).reduce((sum, weight) => sum + weight, 0))
  return { record, reason, score: Math.min(99, score), takers }
}

/** The kinds of shops that he follows, likes or has joined. */
function likedCategories({ store, maybeMember: member }: Call): Set<number> {
  if (!member) return new Set()
  const known = [...store.all(relations, { memberId: member.id }), ...store.all(shopMembers, { memberId: member.id })].map(({ shopId }) => shopId)
  return new Set(store.all(shops, { id: [...new Set(known)] }).map(({ categoryId }) => categoryId))
}
