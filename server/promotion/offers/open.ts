/** What stands open to whom: coupons and red packets that the asker can claim now, where they are. */
import { distanceBetween } from '../../../src/shared/format'
import type { ShopId } from '../../../src/types/numbers'
import { type Shop, shops } from '../../catalog/shops/tables'
import type { Call } from '../../core/call'
import { byId } from '../../core/store/by-id'
import { rememberPlace } from '../../identity/accounts/changes'
import { placeOf } from '../../tools/geography/place'
import { couponRecord, isClaimable } from '../coupons/record'
import { claims, type Coupon } from '../coupons/tables'
import { canOpen } from '../redpackets/envelopes'
import { plazaCoupons } from './plaza'

export interface SeenCoupon {
  coupon: Coupon
  shop?: Shop
  /** In metres; endless where a place isn't known. */
  distance: number
  /** When the asker took it. */
  claimedAt?: string
}

/** The coupons as the asker sees them. What holds for all of them is read once, however many there are. */
export function seenBy(call: Call): (coupon: Coupon) => SeenCoupon {
  const { store, maybeMember: member } = call
  // What they are offered here they may claim, and a claim says nothing of where it comes from.
  rememberPlace(call)
  const place = placeOf(call)
  const known = byId(store.kept(shops))
  const own = new Map(member && store.all(claims, { memberId: member.id }).map(({ couponId, claimedAt }) => [couponId, claimedAt]))
  return coupon => {
    const shop = coupon.shopId ? known.get(coupon.shopId) : undefined
    return { coupon, shop, distance: shop && place ? distanceBetween(place, shop) : Infinity, claimedAt: own.get(coupon.id) }
  }
}

export function isOpenFor(call: Call, { coupon, claimedAt }: SeenCoupon): boolean {
  return !claimedAt && isClaimable(call.store, coupon) && (coupon.kind !== 5 || canOpen(call.store, coupon, call.maybeMember, placeOf(call)))
}

interface Wanted { kinds?: (kind: Coupon['kind']) => boolean; shopIds?: ShopId[]; /** How many are needed. */ most?: number }

/** What the asker can claim, the nearest first. What they have claimed once is not offered again. */
export function openOffers(call: Call, { kinds = () => true, shopIds, most = Infinity }: Wanted = {}) {
  const candidates = plazaCoupons(call.store, shopIds)
    .filter(({ kind }) => kinds(kind))
    .map(seenBy(call))
    .sort((a, b) => a.distance - b.distance || a.coupon.id - b.coupon.id)
  const offers: ReturnType<typeof couponRecord>[] = []
  for (const seen of candidates) {
    if (offers.length >= most) break
    if (isOpenFor(call, seen)) offers.push(openRecord(call, seen))
  }
  return offers
}

/** One coupon for each of the shops that has some for the asker, by the shop's id. */
export function couponsOfShops(call: Call, shopIds: ShopId[]) {
  const offers = openOffers(call, { kinds: kind => kind !== 5, shopIds })
  return Object.fromEntries(offers.reverse().map(offer => [String(offer.business_id), offer]))
}

/** They have none of them yet, so that nobody has to count; only what an envelope holds is their own. */
const openRecord = (call: Call, { coupon }: SeenCoupon) => couponRecord(call.store, coupon, coupon.kind === 5 ? call.maybeMember : undefined, placeOf(call))

/** One coupon as an offer, or nothing when there is none for them. */
export function openOffer(call: Call, coupon: Coupon | undefined) {
  const seen = coupon && seenBy(call)(coupon)
  return seen && isOpenFor(call, seen) ? openRecord(call, seen) : undefined
}
