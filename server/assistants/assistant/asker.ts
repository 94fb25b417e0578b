/** Who asks, as far as an answer depends on it: where they are, when, and what they may still claim. */
import { areaList } from '@vant/area-data'
import { distanceBetween } from '../../../src/shared/format'
import { wayToPay } from '../../billing/wechat-pay/payee'
import type { Shop } from '../../catalog/shops/tables'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { openOffers } from '../../promotion/offers/open'
import { type Place, placeOf } from '../../tools/geography/place'
import { shopOf, type Town, townOf } from './find/town'
import type { Offer } from './tell/suggestions'

export interface Asker {
  /** The shop that they don't want: "除了安家茶还有哪家". */
  besides?: string
  store: Store
  /** Whose own things they may ask about. */
  member?: Member
  town: Town
  now: Date
  /** Absent when they are too far away for distances to mean anything. */
  place?: Place
  /** The district that they ask about. */
  district: string
  offers: Offer[]
  /** Nobody can pay in the app yet: the operator has no account for it. */
  cantPay?: boolean
}

const TOO_FAR = 60000

export function askerOf(call: Call<{ region_name?: string }>): Asker {
  const town = townOf(call.store)
  const { shops } = town
  const given = placeOf(call)
  const nearest = given && first(shops, shop => distanceBetween(given, shop))
  const place = nearest && distanceBetween(given!, nearest) < TOO_FAR ? given : undefined
  const district = call.text('region_name') || districtOf(place ? nearest : busiest(shops))
  return { store: call.store, member: call.maybeMember, town, now: new Date(), place, district, offers: offersIn(district, call, shops, place), cantPay: !wayToPay(call.backend) }
}

/** Somebody without a login, where most shops are. */
export function guestAt(store: Store): Asker {
  const town = townOf(store)
  return { store, town, now: new Date(), district: districtOf(busiest(town.shops)), offers: [] }
}

/** Those of the district first. */
function offersIn(district: string, call: Call, shops: readonly Shop[], place?: Place): Offer[] {
  const isNear = ({ business_id }: Offer) => !business_id || isIn(shopOf({ shops }, business_id), district)
  const offers = openOffers(call).map(offer => ({ ...offer, distance: place && offer.distance }))
  return [...offers.filter(isNear), ...offers.filter(offer => !isNear(offer))]
}

/** The one with least of it: a city has too many shops to sort them at every question. */
function first(shops: readonly Shop[], of: (shop: Shop) => number): Shop | undefined {
  const amounts = shops.map(of)
  return shops[amounts.indexOf(amounts.reduce((least, amount) => Math.min(least, amount), Infinity))]
}

/** By its code: who types "淦河大道1号" names none. */
export const districtOf = (shop: Pick<Shop, 'districtCode'> | undefined) => areaList.county_list[shop?.districtCode ?? ''] ?? ''

/** What is known to lie in the city alone counts in each of its districts, as in all lists. */
export const isIn = (shop: Pick<Shop, 'districtCode'> | undefined, district: string) => !district || ['', district].includes(districtOf(shop))

const busiest = (shops: readonly Shop[]) => first(shops, ({ monthlySales }) => -monthlySales)
