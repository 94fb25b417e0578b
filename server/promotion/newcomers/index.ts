/** The coupon that a shop gives to its new members. */
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId, Yuan } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { area, get, post } from '../../core/area'
import { type MerchantCall, refuse, type Switch } from '../../core/call'
import type { Store } from '../../core/store'
import { giveCoupon } from '../coupons'
import { changeCoupon, checkThreshold, makeCoupon } from '../coupons/changes'
import { couponValue, isClaimable, whyOver } from '../coupons/record'
import { type Coupon, coupons } from '../coupons/tables'
import { valueOf } from '../coupons/templates'
import { type Welcome, welcomed, welcomes } from './tables'

declare module '../../core/calls' { interface Areas { newcomer: typeof newcomerAnswers } }
export const newcomerAnswers = area({
  memberOnboardingCouponConfig: [get((call: MerchantCall) => ({ config: welcomeRecord(call.store, welcomeOf(call.store, call.ownShop.id)) })), post(save)],
})

/** A shop that has settled nothing yet has the usual values. */
const welcomeOf = (store: Store, shopId: ShopId): Welcome => store.first(welcomes, { shopId }) ?? store.add(welcomes, { shopId })

/** With the terms of its coupon, which may have changed since. */
export function asItIs(store: Store, welcome: Welcome): Welcome {
  const coupon = store.find(coupons, welcome.couponId)
  if (!coupon) return welcome
  const { title, kind, value, minSpend, validDays = welcome.validDays } = coupon
  return { ...welcome, title, kind, value, minSpend, validDays }
}

function welcomeRecord(store: Store, saved: Welcome) {
  const welcome = asItIs(store, saved)
  const couponId = store.find(coupons, welcome.couponId)?.id ?? null
  return {
    business_id: welcome.shopId,
    enabled: welcome.enabled ? 1 : 0,
    coupon_template_id: couponId,
    coupon_title: welcome.title,
    discount_type: welcome.kind,
    coupon_value: couponValue(welcome),
    coupon_min_amount: inYuan(welcome.minSpend),
    coupon_valid_days: welcome.validDays,
    welcome_message: welcome.message,
    points_gift: welcome.points,
    balance_gift: inYuan(welcome.balance),
    display_on_join: welcome.shown ? 1 : 0,
    display_text: welcome.text,
    fault: faultOf(store, welcome) ?? '',
    faulty_coupon_id: couponId,
  }
}

/** Why new members get nothing of the coupon that is meant for them. */
export function faultOf(store: Store, { couponId, title }: Welcome): string | undefined {
  const coupon = store.find(coupons, couponId)
  const why = coupon ? whyOver(coupon) : couponId && '删掉了'
  return why ? `“${coupon?.title ?? title}”${why}，新会员现在领不到券` : undefined
}

interface WelcomeForm {
  enabled?: Switch
  welcome_message?: string
  points_gift?: number
  balance_gift?: Yuan
  display_on_join?: Switch
  display_text?: string
}

function save(call: MerchantCall<WelcomeCoupon & WelcomeForm>) {
  const { store, ownShop, fields } = call
  store.change(welcomes, welcomeOf(store, ownShop.id).id, {
    enabled: call.flag('enabled') ?? false,
    ...termsOf(call),
    ...'welcome_message' in fields && { message: call.text('welcome_message').slice(0, 200) },
    points: call.count('赠送积分', 0, 1e6, 'points_gift') ?? 0,
    balance: call.fen('balance_gift') ?? 0,
    shown: call.flag('display_on_join') ?? false,
    ...'display_text' in fields && { text: call.text('display_text').slice(0, 100) },
  })
  // What its own words say stands among its coupons from now on.
  welcomeCoupon(store, ownShop.id)
}

interface WelcomeCoupon {
  coupon_valid_days?: number
  coupon_template_id?: Id
  discount_type?: number
  coupon_title?: string
  enabled?: Switch
  coupon_value?: Yuan
  coupon_min_amount?: Yuan
}

/** The chosen coupon's own terms are kept beside it: the form has them still where it was deleted. */
function termsOf(call: MerchantCall<WelcomeCoupon>): Pick<typeof welcomes.$inferSelect, 'couponId' | 'title' | 'kind' | 'value' | 'minSpend' | 'validDays'> {
  const validDays = call.count('券有效期', 1, 3650, 'coupon_valid_days') ?? 30
  const chosen = call.number('coupon_template_id')
  if (chosen) {
    const coupon = call.store.first(coupons, { id: chosen, shopId: call.ownShop.id }) ?? refuse('所选优惠券已不存在')
    const { id, title, kind, value, minSpend } = coupon
    return { couponId: id, title, kind, value, minSpend, validDays: coupon.validDays ?? validDays }
  }
  const kind = call.number('discount_type') === 2 ? 2 : 3
  const title = call.text('coupon_title').slice(0, 50)
  const isOn = call.flag('enabled')
  if (isOn && !title) refuse('请填写券名称或选择优惠券')
  // What is switched off may be half filled in.
  const value = isOn || call.field('coupon_value') ? valueOf(call, kind, 'coupon_value') : 0
  const minSpend = call.fen('coupon_min_amount') ?? 0
  if (isOn) checkThreshold({ kind, value, minSpend })
  return { couponId: null, title, kind, value, minSpend, validDays }
}

/** What somebody who joins now gets, if anything. */
function welcomeCoupon(store: Store, shopId: ShopId): Coupon | undefined {
  const welcome = store.first(welcomes, { shopId, enabled: true })
  const coupon = welcome && (welcome.couponId ? store.find(coupons, welcome.couponId) : ownCoupon(store, welcome))
  return coupon && isClaimable(store, coupon) ? coupon : undefined
}

/** The same to show before, with the shop's own line about it: nothing when the shop keeps it to itself, or this member has had it. */
export function welcomeOffer(store: Store, shopId: ShopId, memberId?: MemberId) {
  const welcome = store.first(welcomes, { shopId, shown: true })
  const hadIt = memberId !== undefined && store.has(welcomed, { shopId, memberId })
  const coupon = welcome && !hadIt && welcomeCoupon(store, shopId)
  if (!coupon) return { newbie_coupons: [] }
  const { id, title, kind: discount_type, batchSize: quantity, validDays: valid_days } = coupon
  const offered = { id, title, discount_type, discount_amount: couponValue(coupon), min_consume: inYuan(coupon.minSpend), quantity, valid_days }
  return { display_text: welcome.text, newbie_coupons: [offered] }
}

/** For whoever lets a member join: gives the coupon, once for each member and shop. */
export function welcomeMember(store: Store, shopId: ShopId, memberId: MemberId): Coupon | undefined {
  const coupon = welcomeCoupon(store, shopId)
  if (!coupon || !store.addOnce(welcomed, { shopId, memberId })) return undefined
  giveCoupon(store, coupon, memberId)
  return coupon
}

/** Says the shop's own words by a coupon, which stands among its others: by the same one each time, as long as anybody can get it. */
function ownCoupon(store: Store, { id, shopId, ownId, title, kind, value, minSpend, validDays }: Welcome): Coupon {
  const terms = { title, kind, value, minSpend, validDays }
  const known = store.find(coupons, ownId)
  const coupon = known && !whyOver(known) ? known : makeCoupon(store, shopId, { ...terms, plaza: false })
  changeCoupon(store, coupon.id, terms)
  store.change(welcomes, id, { couponId: coupon.id, ownId: coupon.id })
  return { ...coupon, ...terms }
}
