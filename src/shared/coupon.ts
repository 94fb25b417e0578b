/** What a coupon's value means: read, worded and applied in one place for the whole app. */
import type { Coupon } from '@/types/coupon'
import { monthDayText, shortNumber, shortYuan, toDate } from './format'

type Value = Pick<Coupon, 'discount_type' | 'discount_value'>

/** A rate in tenths of the price, 8.5 for 85 %; a stored 88 means 8.8. */
export function couponRate(value: number): number {
  return value > 10 ? value / 10 : value
}

/** "¥5", "8.5折" or "礼品". */
export function couponValueText({ discount_type, discount_value }: Value): string {
  if (discount_type === 2) return `${shortNumber(couponRate(discount_value))}折`
  if (discount_type === 4) return '礼品'
  return `¥${shortYuan(discount_value)}`
}

/** The same in the parts of a `Ticket`. */
export function couponWorth({ discount_type, discount_value }: Value): { value: string; before?: string; unit?: string } {
  if (discount_type === 2) return { value: shortNumber(couponRate(discount_value)), unit: '折' }
  return discount_type === 4 ? { value: '礼品' } : { before: '¥', value: shortYuan(discount_value) }
}

/** The coupon in one line: "新客券（满50减10）", "夜宵券（8.5折，满30可用）", "到店券（20元，满50可用）". */
export function couponLine({ title, discount_type, discount_value, min_amount }: Pick<Coupon, 'title' | 'min_amount'> & Value): string {
  const worth = discount_type > 2 ? `${shortYuan(discount_value)}元` : couponOfferText({ discount_type, discount_value, min_amount })
  return `${title}（${worth}${discount_type > 1 && min_amount > 0 ? `，${couponConditionText(min_amount)}` : ''}）`
}

/** What it gives, in a sentence: "满50减10", "8.5折", "价值20元", "兑换礼品". */
export function couponOfferText({ discount_type, discount_value, min_amount }: Pick<Coupon, 'min_amount'> & Value): string {
  if (discount_type === 1) return `${min_amount > 0 ? `满${shortYuan(min_amount)}减` : '立减'}${shortYuan(discount_value)}`
  if (discount_type === 2) return `${shortNumber(couponRate(discount_value))}折`
  return discount_type === 4 ? '兑换礼品' : `价值${shortYuan(discount_value)}元`
}

/** "满20可用" or "无门槛". */
export const couponConditionText = (minAmount: number) => minAmount > 0 ? `满${shortYuan(minAmount)}可用` : '无门槛'

/** The same in a sentence: "满20元可用" or "无门槛使用". */
export const couponTermsText = (minAmount: number) => minAmount > 0 ? `满${shortYuan(minAmount)}元可用` : '无门槛使用'

/** What is wrong with its terms, if anything: a sum that reaches its own threshold would pay whole bills. */
export const thresholdFault = ({ discount_type, discount_value, min_amount }: Pick<Coupon, 'min_amount'> & Value) =>
  (discount_type === 1 || discount_type === 3) && min_amount > 0 && discount_value >= min_amount ? `门槛金额须高于优惠的${shortYuan(discount_value)}元` : undefined

/** The yuan that a coupon takes off a bill; nothing below its minimum, and never more than the bill. */
export function couponDiscount(coupon: Value & Pick<Coupon, 'min_amount'>, bill: number): number {
  if (bill < coupon.min_amount || coupon.discount_type === 4) return 0
  const off = coupon.discount_type === 2 ? bill * (1 - couponRate(coupon.discount_value) / 10) : coupon.discount_value
  return Math.round(Math.min(off, bill) * 100) / 100
}

/** A red packet is money at once, which no bill takes by itself: it says how that is asked for. */
export const PACKET_USE = '付款时就能抵扣，付款前问助手“零钱怎么用”'

const DAY = 86400000
const midnight = (time: number | Date) => new Date(time).setHours(0, 0, 0, 0)

/** "3天后过期" in the last week: what holds to the end of today is over tomorrow. Nothing before it. */
export function lastDaysText(end: Date, now = Date.now()): string | undefined {
  if (end.getTime() <= now) return '已过期'
  const days = Math.round((midnight(end) - midnight(now)) / DAY)
  return days > 7 ? undefined : days ? `${days}天后过期` : '今天过期'
}

/** When a coupon ends: "3天后过期" in the last week, before it "12月31日过期". */
export function expiryText(end: string, now = Date.now()): string {
  const date = toDate(end)
  return date ? lastDaysText(date, now) ?? `${monthDayText(date)}过期` : '长期有效'
}
