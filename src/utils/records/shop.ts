import type { RowOf } from '@/types/call'
import type { Business, BusinessType } from '@/types/shop'
import { readCoupon } from '../../shared/records/coupon'
import { flagOf, idOf, isRecord, numberOf, optionalNumberOf, type RawOf, readTexts, textOf } from '../../shared/records/fields'

export function readBusiness(raw: RawOf<RowOf<'GET /api/business'>>): Business {
  const coupon = raw.recommended_coupon
  return {
    id: idOf(raw, 'id', 'business_id', 'businessId', 'businessid') ?? 0,
    name: textOf(raw, 'name', 'business_name', 'businessname'),
    logo: textOf(raw, 'logo'),
    pic: textOf(raw, 'pic', 'image', 'business_pic'),
    cover_image: textOf(raw, 'cover_image'),
    address: textOf(raw, 'address', 'fulladdress'),
    category_name: textOf(raw, 'category_name', 'category'),
    distance: optionalNumberOf(raw, 'distance'),
    juli: textOf(raw, 'juli'),
    rating: optionalNumberOf(raw, 'rating'),
    score_avg: optionalNumberOf(raw, 'score_avg'),
    review_count: numberOf(raw, 'review_count', 'comment_count'),
    sales: numberOf(raw, 'sales'),
    phone: textOf(raw, 'phone', 'service_phone', 'tel'),
    latitude: optionalNumberOf(raw, 'latitude'),
    longitude: optionalNumberOf(raw, 'longitude'),
    business_type: numberOf(raw, 'business_type', 'type') as BusinessType || 1,
    open_time: textOf(raw, 'business_hours', 'open_time', 'hours'),
    status: raw.status === undefined ? undefined : Number(raw.status),
    is_closed: flagOf(raw, 'is_closed'),
    tags: readTexts(raw.tags),
    intro: textOf(raw, 'intro'),
    description: textOf(raw, 'description'),
    view_count: numberOf(raw, 'view_count'),
    is_followed: flagOf(raw, 'is_followed'),
    is_liked: flagOf(raw, 'is_liked'),
    is_joined: flagOf(raw, 'is_joined'),
    follow_count: numberOf(raw, 'follow_count'),
    like_count: numberOf(raw, 'like_count'),
    recommended_coupon: isRecord(coupon) ? readCoupon(coupon) : undefined,
  }
}
