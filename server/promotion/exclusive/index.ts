/** A few offers that are picked for each member every day. Seeing one is enough to have its coupon. */
import { couponValueText } from '../../../src/shared/coupon'
import { shortYuan } from '../../../src/shared/format'
import { discountedProducts, productTypes } from '../../catalog/products/discounted'
import { productRecord } from '../../catalog/products/record'
import { products } from '../../catalog/products/tables'
import { isClosed } from '../../catalog/shops/closed'
import { area, get, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { dayOf } from '../../core/town-time'
import { giveCoupon } from '../coupons'
import { claimsOf, couponFor, couponRecord, isClaimable, whyOver } from '../coupons/record'
import { coupons } from '../coupons/tables'
import { firstOfEach } from '../offers/open'
import { reasonText, suitedOffers } from '../offers/suited'
import { type Pick, picks } from './tables'

declare module '../../core/calls' { interface Areas { exclusiveOffers: typeof exclusiveOffers } }
export const exclusiveOffers = area({
  exclusiveToday: get(call => ({ list: offersOfToday(call) })),
  exclusiveCount: get(call => ({ count: offersOfToday(call).length })),
  exclusiveView: post('/:id', view),
})

const COUPONS = 3
const PRODUCTS = 2

const offersOfToday = (call: Call) => picksOfToday(call).flatMap(pick => offerRecord(call, pick) ?? [])

/** They stay the same all day, unless recommendations are switched on or off. */
function picksOfToday(call: Call): Pick[] {
  const { store, member, isPersonalized: personalized } = call
  const today = { memberId: member.id, day: dayOf(), personalized }
  const known = store.all(picks, today)
  if (known.length) return known
  store.remove(picks, { memberId: member.id })
  // A red packet is money at once: it would not lie among their coupons.
  const suited = suitedOffers(call).filter(({ coupon, claimedAt }) => coupon.kind !== 5 && !claimedAt)
  const offers = firstOfEach(suited).slice(0, COUPONS)
  return [
    ...offers.map(offer => store.add(picks, { ...today, couponId: offer.coupon.id, reason: reasonText(offer) })),
    ...discountedProducts(store, PRODUCTS).map(({ id }) => store.add(picks, { ...today, productId: id })),
  ]
}

interface Offer {
  id: number
  recommend_reason: string
  status: 'pending' | 'viewed' | 'claimed'
  offer_type: 'coupon' | 'product'
  offer_id: number
  title: string
  business_name: string
  discount_info: string
  /** Of a product. */
  product_type?: string
  subtitle?: string
}

function offerRecord({ store, member }: Call, pick: Pick): Offer | undefined {
  const common = { id: pick.id, recommend_reason: pick.reason, status: pick.seen ? 'viewed' : 'pending' } as const
  const { coupon, isTheirs } = couponFor(store, pick.couponId, member.id)
  if (coupon) {
    if (isClosed(store, coupon.shopId) || !isTheirs && whyOver(coupon)) return undefined
    const { title, business_name, discount_type, discount_value, min_amount } = couponRecord(store, coupon, member)
    return {
      ...common, offer_type: 'coupon', offer_id: coupon.id, title, business_name,
      discount_info: `${min_amount ? `满${shortYuan(min_amount)}元可用 ` : ''}${couponValueText({ discount_type, discount_value })}`,
      status: isTheirs ? 'claimed' : common.status,
    }
  }
  const product = store.find(products, pick.productId)
  if (!product?.onSale || isClosed(store, product.shopId)) return undefined
  const { name, description, business_name, price, original_price = price } = productRecord(store, product)
  return {
    ...common, recommend_reason: product.rankedSales ? `已有${product.rankedSales}人次买过，现在有优惠` : '现在有优惠',
    offer_type: 'product', offer_id: product.id, product_type: productTypes[product.type], title: name, subtitle: description, business_name,
    discount_info: `¥${price}，省${shortYuan(original_price - price)}元`,
  }
}

/** The coupon is theirs from now on: the phone leads them to their coupons next. */
function view(call: Call) {
  const { store, resident: member } = call
  const pick = store.first(picks, { id: call.pathId(), memberId: member.id }) ?? refuse('优惠不存在')
  store.change(picks, pick.id, { seen: true })
  const coupon = store.find(coupons, pick.couponId)
  if (coupon && isClaimable(store, coupon) && !claimsOf(store, coupon, member)) giveCoupon(store, coupon, member.id)
}
