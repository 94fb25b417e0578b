/** Which offers suit whom, and why: plain rules on what is near, what they like and what others take. */
import { distanceText } from '../../../src/shared/format'
import type { Id } from '../../../src/types/id'
import { relations } from '../../catalog/relations/tables'
import { shops } from '../../catalog/shops/tables'
import { elsewhere } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import { DAY, dayOf, startOf } from '../../core/town-time'
import { shopMembers } from '../../loyalty/members/tables'
import { placeOf } from '../../tools/geography/place'
import { couponRecord, scopeText } from '../coupons/record'
import { type Coupon, coupons } from '../coupons/tables'
import { inTurns, isOpenFor, seenBy, type SeenCoupon } from './open'
import { plazaCoupons } from './plaza'

type Reason = 'distance' | 'category_match' | 'popularity' | 'recency' | 'redpacket'

interface Suited extends SeenCoupon {
  /** Who else took it. */
  takers: number
  /** What speaks for it, and how much. */
  weights: Record<Reason, number>
  /** In percent. */
  score: number
}

/** Farther away, a shop's nearness counts for nothing. */
const FAR = 5000
/** Nobody counts the metres to a shop that they stand before. */
const NEXT_DOOR = 100
const NEW_FOR = 10 * DAY

const orders: Record<string, (offer: Suited) => number> = {
  recommend: ({ score }) => -score,
  nearby: ({ distance }) => distance,
  hot: ({ takers }) => -takers,
}

export function listSuited(call: Call<{ type?: string } & Paging>) {
  const page = call.page(inTurns(suitedOffers(call, call.text('type'))))
  return {
    ...page,
    list: page.list.map(offer => ({
      ...couponRecord(call.store, offer.coupon, call.maybeMember, placeOf(call)),
      couponId: offer.coupon.id, couponRecordId: offer.coupon.id, primaryReason: reasonOf(offer), matchScore: offer.score, totalScore: elsewhere<number>(),
    })),
  }
}

/** The best first. What they claim today keeps its place, marked: the next page would skip an offer otherwise. */
export function suitedOffers(call: Call, order = 'recommend'): Suited[] {
  const rank = choiceOf(orders, order) ?? orders.recommend
  return plazaCoupons(call.store)
    .map(judgeFor(call))
    .filter(offer => offer.claimedAt ? offer.claimedAt >= startOf(dayOf()) : isOpenFor(call, offer))
    .sort((a, b) => rank(a) - rank(b) || a.coupon.id - b.coupon.id)
}

export function explainOffer(call: Call<{ coupon_id?: Id }>) {
  const coupon = call.store.find(coupons, call.number('coupon_id'))
  if (!coupon?.plaza) refuse('优惠不存在')
  const suited = judgeFor(call)(coupon)
  const record = couponRecord(call.store, coupon, call.maybeMember, placeOf(call))
  const { shop } = suited
  return {
    ...record,
    discount_amount: record.discount_value,
    min_consume: record.min_amount,
    match_reason: reasonText(suited),
    match_score: suited.score,
    merchant_address: shop?.address ?? '',
    expire_at: record.valid_end,
    use_time: shop?.hours ?? '',
    use_scope: scopeText(call.store, coupon),
    stackable: false,
  }
}

const reasonOf = ({ weights }: Suited) => (Object.entries(weights) as [Reason, number][]).sort(([, a], [, b]) => b - a)[0][0]

export function reasonText(suited: Suited): string {
  const { shop, distance, takers } = suited
  const texts: Record<Reason, string> = {
    distance: `${distance < NEXT_DOOR ? '就在您身边' : `离您只有${distanceText(distance)}`}，顺路就能用上`,
    category_match: `您喜欢${shop?.categoryName}，这家也值得一试`,
    popularity: `已有${takers}人领取，是大家都在用的优惠`,
    recency: '刚刚上新，名额还多',
    redpacket: '领取后直接进余额，能在App里收款的店都能用',
  }
  return texts[reasonOf(suited)]
}

function judgeFor(call: Call) {
  const see = seenBy(call)
  const liked = likedCategories(call)
  const newSince = new Date(Date.now() - NEW_FOR).toISOString()
  return (coupon: Coupon): Suited => {
    const seen = see(coupon)
    const { shop, distance, claimedAt } = seen
    // Their own claim must not move the offer under their finger.
    // At least so many: one claim brings several coupons, and one person may claim several times.
    const takers = Math.ceil((coupon.claimed / coupon.batchSize - (claimedAt ? 1 : 0)) / coupon.perMember)
    const weights: Record<Reason, number> = {
      distance: 20 * (1 - Math.min(1, distance / FAR)),
      category_match: shop && liked.has(shop.categoryId) ? 14 : 0,
      popularity: 12 * takers / (takers + 300),
      recency: coupon.createdAt > newSince ? 8 : 0,
      redpacket: coupon.kind === 5 ? 10 : 0,
    }
    const { distance: near, category_match, popularity, recency, redpacket } = weights
    return { ...seen, takers, weights, score: Math.min(99, 50 + Math.round(near + category_match + popularity + recency + redpacket)) }
  }
}

/** The kinds of shops that they follow, like or have joined; none for whom has switched recommendations off. */
function likedCategories({ store, maybeMember: member, isPersonalized }: Call): Set<number> {
  if (!member || !isPersonalized) return new Set()
  const known = [...store.all(relations, { memberId: member.id }), ...store.all(shopMembers, { memberId: member.id })].map(({ shopId }) => shopId)
  return new Set(store.all(shops, { id: known }).map(({ categoryId }) => categoryId))
}
