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

/** Each shop's first offer comes before anybody's second: no shop fills a page alone. */
export const inTurns = <Offer extends SeenCoupon>(offers: Offer[]): Offer[] =>
  withTurns(offers).sort((a, b) => a.turn - b.turn).map(({ offer }) => offer)

export const firstOfEach = <Offer extends SeenCoupon>(offers: Offer[]): Offer[] =>
  withTurns(offers).flatMap(({ offer, turn }) => turn ? [] : offer)

/** The town's own coupons wait for nobody. */
function withTurns<Offer extends SeenCoupon>(offers: Offer[]) {
  const turns = new Map<ShopId, number>()
  return offers.map(offer => {
    const { shopId } = offer.coupon
    const turn = shopId ? turns.get(shopId) ?? 0 : 0
    if (shopId) turns.set(shopId, turn + 1)
    return { offer, turn }
  })
}

interface Wanted { kinds?: (kind: Coupon['kind']) => boolean; shopIds?: ShopId[] }

/** What the asker can claim, the nearest first. What they have claimed once is not offered again. */
export const openOffers = (call: Call, wanted?: Wanted) => openCoupons(call, wanted).map(seen => openRecord(call, seen))

/** The same as a page of the square, or several, has it. */
export const squareOffers = (call: Call, wanted?: Wanted, most = Infinity) => inTurns(openCoupons(call, wanted)).slice(0, most).map(seen => openRecord(call, seen))

function openCoupons(call: Call, { kinds = () => true, shopIds }: Wanted = {}): SeenCoupon[] {
  return plazaCoupons(call.store, shopIds)
    .filter(({ kind }) => kinds(kind))
    .map(seenBy(call))
    .sort((a, b) => a.distance - b.distance || a.coupon.id - b.coupon.id)
    .filter(seen => isOpenFor(call, seen))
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
