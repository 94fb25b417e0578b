import type { RowOf } from '@/types/call'
import type { Coupon, CouponKind } from '@/types/coupon'
import { firstOf, flagOf, idOf, numberOf, optionalNumberOf, type Raw, type RawOf, textOf } from './fields'

export function readCoupon(raw: RawOf<RowOf<'GET /api/plaza/list'>>): Coupon {
  const total = optionalNumberOf(raw, 'total', 'stock')
  const kind = numberOf(raw, 'discount_type', 'discountType') as CouponKind || 1
  return {
    id: idOf(raw, 'couponId', 'id', 'coupon_id') ?? 0,
    title: textOf(raw, 'couponName', 'title', 'name'),
    business_id: idOf(raw, 'business_id', 'businessId', 'merchant_id'),
    business_name: textOf(raw, 'merchant_name', 'businessName', 'business_name'),
    category_name: textOf(raw, 'categoryName', 'category_name'),
    discount_type: kind,
    discount_value: numberOf(raw, 'discountValue', 'discount_value', 'discount_amount', 'face_value', 'money', 'discount'),
    min_amount: numberOf(raw, 'minAmount', 'min_amount', 'min_consume', 'minprice'),
    valid_end: textOf(raw, 'validEnd', 'valid_end', 'expire_at', 'end_time', 'endtime'),
    left: optionalNumberOf(raw, 'remain_count') ?? (total && total - numberOf(raw, 'claimed_count', 'getnum')),
    batch_size: numberOf(raw, 'batch_size') || 1,
    is_redpacket: flagOf(raw, 'is_redpacket') || kind === 5,
    is_got: flagOf(raw, 'is_got', 'is_claimed'),
    distance: optionalNumberOf(raw, 'distance'),
    rating: optionalNumberOf(raw, 'rating'),
    expire_text: textOf(raw, 'expire_text'),
  }
}

/** A coupon as a suggestion, a message or a red packet offers it: its own id and words may belong to something else. */
export const readOffer = (raw: Raw): Coupon => readCoupon({ ...raw, id: raw.coupon_id, title: firstOf(raw, 'value_desc', 'discount_desc', 'title') })

/** One of a member's own coupons that holds for a bill; orders and payments name it by its record. */
export const readUsableCoupon = (raw: Raw): Coupon => readCoupon({ ...raw, id: raw.record_id })
