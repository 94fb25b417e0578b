/** What a shop promises to whoever joins it. Lists may come as JSON text. */
import { couponConditionText, couponValueText } from '@/shared/coupon'
import { isRecord, numberOf, type RawOf, readList, textOf } from '@/shared/records/fields'
import type { DataOf } from '@/types/call'
import type { Coupon } from '@/types/coupon'

type Preview = RawOf<DataOf<'GET /api/member-onboarding/join-preview'>>

interface Benefit { icon: string; name: string; description: string }
interface GiftCoupon {
  value: string
  title: string
  condition: string
  quantity: number
  /** From the day of joining; a fixed period has none. */
  validDays?: number
  /** In yuan; a rate depends on the bill. */
  worth: number
}

const usualBenefits: Benefit[] = [
  { icon: '🎂', name: '生日礼遇', description: '生日当月专享优惠' },
  { icon: '💰', name: '会员价', description: '部分商品会员专享价' },
  { icon: '📱', name: '积分兑换', description: '消费积分可兑换礼品' },
]

/** The coupons have a part of the page to themselves. */
export function benefitsOf({ benefits }: Preview): Benefit[] {
  if (!Array.isArray(benefits) && typeof benefits !== 'string') return usualBenefits
  return readList(benefits).filter(isRecord).filter(({ kind }) => kind !== 'coupon').map(benefit => ({ icon: textOf(benefit, 'icon') || '✓', name: textOf(benefit, 'name'), description: textOf(benefit, 'description') }))
}

export const giftCouponsOf = ({ newbie_coupons }: Preview): GiftCoupon[] => readList(newbie_coupons).filter(isRecord).map(coupon => {
  const amount = numberOf(coupon, 'discount_amount', 'face_value')
  const discount_type = (coupon.discount_type || 3) as Coupon['discount_type']
  const quantity = numberOf(coupon, 'quantity') || 1
  return {
    value: couponValueText({ discount_type, discount_value: amount }), title: textOf(coupon, 'title', 'name'), condition: couponConditionText(numberOf(coupon, 'min_consume')),
    quantity, validDays: numberOf(coupon, 'valid_days') || undefined, worth: discount_type === 2 ? 0 : amount * quantity,
  }
})

/** To the nearest yuan. */
export const totalGiftValue = (coupons: GiftCoupon[]) => Math.round(coupons.reduce((sum, { worth }) => sum + worth, 0))
