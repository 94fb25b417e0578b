/** What the town offers to whom: red packets and coupons near the asker, and the lines in the chat that lead to them. */
import { members } from '../accounts/tables'
import { area, get, post } from '../area'
import { recordEvent } from '../app'
import type { Call } from '../call'
import { claimsOf, couponRecord, isClaimable } from '../coupons/record'
import { coupons, type Coupon } from '../coupons/tables'
import { placeOf } from '../geography/place'
import { canOpen } from '../redpackets/envelopes'
import { plazaCoupons } from './plaza'
import { explainOffer, listSuited } from './suited'
import { announcements, guideLines, quickEntries, type Announcement, type GuideLine } from './tables'

export const offers = area({
  recommendEngineLuckyBag: get(luckyBag),
  couponLuckyBag: get(luckyBag),
  recommendEngineAdSuggestions: get(call => call.page(openOffers(call)).list),
  recommendEngineList: get(listSuited),
  recommendEngineExplain: get(explainOffer),
  recommendEngineFeedback: post(noteFeedback),
  plazaList: get(listCoupons),
  couponRecommend: get(listCoupons),
  chatSuggestionList: get(call => call.text('channel') === 'fixed_guide' ? listGuideLines(call) : []),
  chatSuggestionRecordExpose: post(call => countGuide(call, 'shown')),
  chatSuggestionRecordClick: post(call => countGuide(call, 'tapped')),
  announcements: get(listAnnouncements),
  quickEntries: get(({ store }) => store.all(quickEntries).map(({ id, name, linkType, link }) => ({ id, name, link_type: linkType, link_value: link ?? '' }))),
  couponPlazaByBusinesses: get(couponsOfShops),
})

const FAR = 1e9

function listCoupons(call: Call) {
  return call.page(openOffers(call, ({ kind }) => kind !== 5)).list
}

/** What the asker can claim, the nearest first. What he has claimed once is not offered again. */
export function openOffers(call: Call, wanted: (coupon: Coupon) => boolean = () => true) {
  return plazaCoupons(call.store)
    .filter(wanted)
    .flatMap(coupon => offerOf(call, coupon) ?? [])
    .sort((a, b) => (a.distance ?? FAR) - (b.distance ?? FAR))
}

/** The offer as this asker sees it, or nothing when there is none for him. */
function offerOf(call: Call, coupon: Coupon | undefined) {
  const { store, maybeMember: member } = call
  if (!coupon || !isClaimable(coupon) || claimsOf(store, coupon, member)) return undefined
  const place = placeOf(call) ?? member?.lastPlace
  if (coupon.kind === 5 && !canOpen(store, coupon, member, place)) return undefined
  return couponRecord(store, coupon, member, place)
}

/** One coupon for each of the shops that has some, by the shop's id. */
function couponsOfShops(call: Call) {
  const wanted = call.texts('business_ids')
  const offers = openOffers(call, ({ kind, shopId }) => kind !== 5 && wanted.includes(String(shopId)))
  return Object.fromEntries(offers.reverse().map(offer => [offer.business_id, offer]))
}

/** Only red packets: the phone shows the first as an envelope without looking. */
function luckyBag(call: Call) {
  const place = placeOf(call)
  // A claim says nothing of where it comes from.
  if (place && call.maybeMember) call.store.change(members, call.maybeMember.id, { lastPlace: place })
  return { list: openOffers(call, ({ kind }) => kind === 5) }
}

function noteFeedback(call: Call) {
  const couponId = call.number('coupon_id')
  const shopId = call.store.find(coupons, couponId)?.shopId
  recordEvent(call, { type: `offer_${call.text('action')}`, targetType: 'coupon', targetId: couponId, name: call.text('channel'), shopId })
}

function listGuideLines(call: Call) {
  return call.store.all(guideLines).flatMap(({ id, text, couponId }) => {
    const offer = offerOf(call, call.store.find(coupons, couponId))
    return couponId && !offer ? [] : [{ ...offer, id, copy_id: id, text }]
  })
}

function countGuide(call: Call, what: keyof Pick<GuideLine, 'shown' | 'tapped'>) {
  const line = call.store.find(guideLines, call.number('copyId', 'copy_id'))
  if (line) call.store.change(guideLines, line.id, { [what]: line[what] + 1 })
}

function listAnnouncements(call: Call) {
  return call.store.all(announcements).flatMap(announcement => {
    const { id, title, content, url, couponId, shopId } = announcement
    const offer = offerOf(call, call.store.find(coupons, couponId))
    if (couponId && !offer) return []
    return [{ ...offer, id, title, content, url, type: typeOf(announcement), targetId: couponId ?? shopId }]
  })
}

const typeOf = ({ couponId, shopId }: Announcement) => couponId ? 'coupon' : shopId ? 'merchant' : 'notice'
