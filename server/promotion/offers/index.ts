/** What the town offers to whom: red packets and coupons near the asker, and the lines in the chat that lead to them. */
import { forResidents } from '../../../src/legal/editions'
import type { Id } from '../../../src/types/id'
import type { ShopId } from '../../../src/types/numbers'
import { isClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import { area, elsewhere, get, post } from '../../core/area'
import type { Call, Paging } from '../../core/call'
import { placeOf } from '../../tools/geography/place'
import { cityOf, inRegion } from '../../tools/geography/regions'
import { districtAt } from '../../tools/geography/whereabouts'
import { type CouponKind, coupons } from '../coupons/tables'
import { couponsOfShops, openOffer, openOffers, squareOffers } from './open'
import { explainOffer, listSuited } from './suited'
import { type Announcement, announcements } from './tables'

/** The ways into the app beside the inbox: 1 opens a page, 2 scans, 3 opens a page of merchants. */
const quickEntries = [
  { name: '扫一扫', link_type: 2, link_value: '' },
  { name: '逛商城', link_type: 1, link_value: '/pages/mall/index' },
  { name: '卡包', link_type: 1, link_value: '/pages/my/my-coupon' },
  { name: '便民服务', link_type: 1, link_value: '/pages/community/community?tab=service' },
  { name: '商户中心', link_type: 3, link_value: '/pages/merchant/ai-manager' },
]

declare module '../../core/calls' { interface Areas { offers: typeof offers } }
export const offers = area({
  recommendEngineLuckyBag: get(luckyBag),
  couponLuckyBag: get(luckyBag),
  recommendEngineAdSuggestions: get((call: Call<Paging>) => listOpen(call)),
  recommendEngineList: get(listSuited),
  recommendEngineExplain: get(explainOffer),
  // Nothing is kept of what they look at.
  chatSuggestionRecordExpose: post((_: Call<{ copyId?: Id }>) => null),
  recommendEngineFeedback: post((_: Call<{ coupon_id?: Id; action?: string; channel?: string; member_id?: Id }>) => null),
  plazaList: get((call: Call<Paging>) => listOpen(call, isCoupon)),
  couponRecommend: get(listNear),
  chatSuggestionList: get((call: Call<{ channel?: string }>) => call.text('channel') === 'fixed_guide' ? listGuideLines(call) : []),
  announcements: get(listAnnouncements),
  quickEntries: get(() => quickEntries),
  couponPlazaByBusinesses: get((call: Call<{ business_ids?: string | string[] }>) => couponsOfShops(call, call.texts('business_ids').map(Number))),
})

const MOST_LINES = 4

const isCoupon = (kind: CouponKind) => kind !== 5

function listOpen(call: Call<Paging>, kinds?: (kind: CouponKind) => boolean) {
  const { page, limit } = call.part()
  return call.page(squareOffers(call, { kinds }, page * limit)).list
}

/** Those of one's own city. */
function listNear(call: Call<Paging>) {
  const isNear = nearby(call)
  return call.page(squareOffers(call, { kinds: isCoupon }).filter(({ business_id }) => isNear(business_id))).list
}

/** Only red packets: the phone shows the first as an envelope without looking. */
function luckyBag(call: Call) {
  return { list: openOffers(call, { kinds: kind => kind === 5 }) }
}

/** What another city's shops offer says nothing to them; nobody's place is everybody's. */
function nearby(call: Call) {
  const { store } = call
  const place = placeOf(call)
  const home = place && districtAt(store, place)
  return (shopId: ShopId | undefined, districtCode = store.find(shops, shopId)?.districtCode) => !home || !districtCode || inRegion(districtCode, cityOf(home))
}

/** Coupons of the shops nearby; the phone words them. */
const listGuideLines = (call: Call) => listNear(call).slice(0, MOST_LINES).map(offer => ({ ...offer, text: elsewhere<string>(), copy_id: elsewhere<Id>() }))

/** A new user agreement is told of until its day, in every town. */
function comingAgreement() {
  const { since } = forResidents
  const isToCome = Date.parse(since.match(/\d+/g)!.join('/')) > Date.now()
  return isToCome ? [{ id: 0, title: `新的用户协议自${since}起生效`, type: 'notice', url: '/pages/privacy/policy?type=user_agreement' }] : []
}

function listAnnouncements(call: Call) {
  const isNear = nearby(call)
  const news = call.store.all(announcements).flatMap(announcement => {
    const { id, title, content, url, couponId, shopId, districtCode } = announcement
    const coupon = call.store.find(coupons, couponId)
    const offer = openOffer(call, coupon)
    if (couponId && !offer || isClosed(call.store, shopId) || !isNear(shopId ?? coupon?.shopId, districtCode)) return []
    return [{ ...offer, id, title, content, url, type: typeOf(announcement), targetId: couponId ?? shopId }]
  })
  return [...comingAgreement(), ...news]
}

const typeOf = ({ couponId, shopId }: Announcement) => couponId ? 'coupon' : shopId ? 'merchant' : 'notice'
