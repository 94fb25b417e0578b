import { couponRate, lastDaysText } from '@/shared/coupon'
import { monthDayText, shortNumber, shortYuan, toDate } from '@/shared/format'
import type { RowOf } from '@/types/call'

/** A coupon in its holder's list. Its value is in yuan; for kind 2 it is a rate. */
export type HeldCoupon = RowOf<'GET /api/coupon/my-list'>

/** "¥20", "8.5折" or "礼品", in the parts that a ticket draws. */
export function valueOf({ type_code, discount_value = 0 }: HeldCoupon): { before?: string; value: string; unit?: string } {
  if (type_code === 2) return { value: shortNumber(couponRate(discount_value)), unit: '折' }
  if (type_code === 4) return { value: '礼品' }
  return type_code === 1 || type_code === 3 ? { before: '¥', value: shortYuan(discount_value) } : { value: '优惠' }
}

/** "3天后过期" within a week, else the day. */
export function expiryOf({ valid_end }: HeldCoupon, now = Date.now()): { text: string; soon?: true } {
  const end = toDate(valid_end)
  if (!end) return { text: '永久有效' }
  const text = lastDaysText(end, now)
  if (!text) return { text: `${monthDayText(end)}到期` }
  return end.getTime() > now ? { text, soon: true } : { text }
}
