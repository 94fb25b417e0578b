/** What new members get, as the page holds it; sums stay text until they are sent. */
import { couponRate, thresholdFault } from '@/shared/coupon'
import { typedNumber } from '@/shared/format'
import { type RawOf, textOf } from '@/shared/records/fields'
import type { DataOf } from '@/types/call'
import type { CouponKind } from '@/types/coupon'
import type { CouponTemplate, NewCoupon } from '@/types/coupon-template'
import type { Id } from '@/types/id'

export interface NewbieCouponConfig {
  enabled: boolean
  coupon_template_id: Id | null
  coupon_title: string
  /** Without a chosen coupon it is a voucher, or the rate that a deleted one had. */
  discount_type: CouponKind
  coupon_value: string
  coupon_min_amount: string
  coupon_valid_days: number
  welcome_message: string
  points_gift: number
  balance_gift: number
  display_on_join: boolean
  display_text: string
  /** Why new members get nothing of the coupon that was saved. */
  fault: string
  faulty_coupon_id: Id | null
}

const USUAL_TITLE = '新人专享优惠'

const isOn = (value: unknown) => Boolean(value) && value !== '0'
const numberOr = (value: unknown, usual: number) => value === null || value === undefined || value === '' || Number.isNaN(Number(value)) ? usual : Number(value)

export const readConfig = (raw: RawOf<DataOf<'GET /api/member-onboarding/coupon-config'>['config']>): NewbieCouponConfig => ({
  enabled: isOn(raw.enabled),
  coupon_template_id: raw.coupon_template_id as Id || null,
  coupon_title: String(raw.coupon_title || USUAL_TITLE),
  discount_type: Number(raw.discount_type) as CouponKind || 3,
  coupon_value: String(Number(raw.coupon_value) || 5),
  coupon_min_amount: String(numberOr(raw.coupon_min_amount, 20)),
  coupon_valid_days: Number(raw.coupon_valid_days) || 30,
  welcome_message: String(raw.welcome_message || '欢迎成为我们的会员！'),
  points_gift: Number(raw.points_gift) || 0,
  balance_gift: Number(raw.balance_gift) || 0,
  display_on_join: isOn(raw.display_on_join),
  display_text: String(raw.display_text || '入会即享新人专属优惠'),
  fault: textOf(raw, 'fault'),
  faulty_coupon_id: raw.faulty_coupon_id as Id || null,
})

export const bodyOf = ({ fault: _, faulty_coupon_id: __, ...config }: NewbieCouponConfig) => ({
  ...config,
  enabled: config.enabled ? 1 : 0,
  coupon_value: typedNumber(config.coupon_value),
  coupon_min_amount: typedNumber(config.coupon_min_amount) || 0,
  display_on_join: config.display_on_join ? 1 : 0,
})

export function missingIn({ enabled, discount_type, coupon_title, coupon_value, coupon_min_amount }: NewbieCouponConfig): string | undefined {
  if (!enabled) return undefined
  if (!coupon_title) return '请填写券名称或选择优惠券'
  if (!(typedNumber(coupon_value) > 0)) return '请填写有效的券面额'
  if (coupon_min_amount && Number.isNaN(typedNumber(coupon_min_amount))) return '请填写有效的使用门槛'
  return thresholdFault({ discount_type, discount_value: typedNumber(coupon_value), min_amount: typedNumber(coupon_min_amount) })
}

/** Terms that somebody types themselves are no longer a coupon's. */
export const withOwnTerms = (config: NewbieCouponConfig): NewbieCouponConfig =>
  ({ ...config, coupon_template_id: null, coupon_title: config.coupon_template_id ? USUAL_TITLE : config.coupon_title || USUAL_TITLE })

/** The offer takes the coupon's own terms. */
export const withCoupon = (
  config: NewbieCouponConfig,
  { id, title, discount_type, discount_value, min_amount, valid_days }:
    Pick<CouponTemplate, 'id' | 'valid_days'> & Pick<NewCoupon, 'title' | 'discount_type' | 'discount_value' | 'min_amount'>,
): NewbieCouponConfig => ({
  ...config,
  coupon_template_id: id,
  coupon_title: title,
  discount_type,
  coupon_value: discount_value ? String(discount_type === 2 ? couponRate(discount_value) : discount_value) : config.coupon_value,
  coupon_min_amount: String(min_amount),
  coupon_valid_days: valid_days ?? config.coupon_valid_days,
})

export const faultOf = ({ enabled, coupon_template_id, fault, faulty_coupon_id }: NewbieCouponConfig) =>
  enabled && coupon_template_id === faulty_coupon_id ? fault : ''
