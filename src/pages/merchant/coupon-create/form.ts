/** The form of a coupon: numbers stay text until they are sent. */
import { thresholdFault } from '@/shared/coupon'
import { shortYuan, typedNumber } from '@/shared/format'
import type { FieldsOf } from '@/types/call'
import type { CouponKind } from '@/types/coupon'
import type { CouponTemplate, NewCoupon } from '@/types/coupon-template'

type CouponPath = `/api/merchant-coupon/${string}`

/** A product that the coupon is for. */
export interface ScopeProduct { product_type: string; id: number }

export interface CouponForm {
  title: string
  discount_type: CouponKind
  discount_value: string
  min_amount: string
  total_count: string
  per_limit: string
  batch_size: string
  valid_type: 1 | 2
  valid_start: string
  valid_end: string
  valid_days: string
  scope_type: 1 | 2 | 3
  /** Several are claimed at once. */
  isPack: boolean
  products: ScopeProduct[]
}

export const emptyForm = (): CouponForm => ({
  title: '', discount_type: 1, discount_value: '', min_amount: '', total_count: '', per_limit: '1', batch_size: '1',
  valid_type: 1, valid_start: '', valid_end: '', valid_days: '', scope_type: 1, isPack: false, products: [],
})

/** Absent and 0 alike leave a line empty that needn't be filled in. */
const textOf = (value: number | undefined) => value ? String(value) : ''

/** Only one kind must have a threshold: there 0 is one too. */
const thresholdOf = ({ discount_type, min_amount }: Pick<NewCoupon, 'discount_type' | 'min_amount'>) =>
  discount_type === 1 ? String(min_amount ?? 0) : textOf(min_amount)

export const formOf = (coupon: CouponTemplate): CouponForm => ({
  title: coupon.title,
  discount_type: coupon.discount_type,
  discount_value: String(coupon.discount_value),
  min_amount: thresholdOf(coupon),
  total_count: String(coupon.total_count),
  per_limit: String(coupon.per_limit),
  batch_size: textOf(coupon.batch_size) || '1',
  valid_type: coupon.valid_type,
  valid_start: coupon.valid_start ?? '',
  valid_end: coupon.valid_end ?? '',
  valid_days: textOf(coupon.valid_days),
  scope_type: coupon.scope_type,
  isPack: coupon.batch_size > 1,
  products: scopeOf(coupon),
})

function scopeOf({ scope_ids }: CouponTemplate): ScopeProduct[] {
  try {
    const items = JSON.parse(scope_ids ?? '[]') as { type: string; id: number }[]
    return items.map(({ type, id }) => ({ product_type: type, id }))
  } catch {
    return []
  }
}

/** What a ready coupon says; the rest of the form stays as it is. */
export const withTemplate = (form: CouponForm, terms: NewCoupon & { valid_days: number }): CouponForm => ({
  ...form,
  title: terms.title,
  discount_type: terms.discount_type,
  discount_value: textOf(terms.discount_value),
  min_amount: thresholdOf(terms),
  total_count: textOf(terms.total_count),
  per_limit: textOf(terms.per_limit) || '1',
  valid_days: textOf(terms.valid_days) || '30',
  valid_type: 2,
  scope_type: 1,
})

const isUnreadable = (typed: string) => Number.isNaN(typedNumber(typed))

/** The first thing that has to be filled in. */
export function missingIn(form: CouponForm): string | undefined {
  if (!form.title) return '请输入优惠券名称'
  if ((form.discount_type !== 4 || form.discount_value) && isUnreadable(form.discount_value)) return '请输入优惠金额/折扣'
  if (isUnreadable(form.total_count)) return '请输入发行总量'
  if (form.discount_type === 1 && !form.min_amount) return '满减券必须设置门槛金额'
  if (form.min_amount && isUnreadable(form.min_amount)) return '请输入正确的门槛金额'
  const fault = thresholdFault({ discount_type: form.discount_type, discount_value: numberOf(form.discount_value), min_amount: numberOf(form.min_amount) })
  if (fault) return fault
  if (form.valid_type === 1 && !(form.valid_start && form.valid_end)) return '请选择有效期的开始和结束时间'
  return form.valid_type === 2 && isUnreadable(form.valid_days) ? '请输入有效天数' : undefined
}

const numberOf = (typed: string) => typedNumber(typed) || 0
const wholeOf = (typed: string) => Math.trunc(numberOf(typed))

export const bodyOf = ({ isPack: _, products, ...form }: CouponForm, isPlaza: boolean): FieldsOf<`PUT ${CouponPath}`> => ({
  ...form,
  discount_value: numberOf(form.discount_value),
  min_amount: numberOf(form.min_amount),
  total_count: wholeOf(form.total_count) || -1,
  per_limit: wholeOf(form.per_limit) || 1,
  batch_size: wholeOf(form.batch_size) || 1,
  valid_start: form.valid_start || null,
  valid_end: form.valid_end || null,
  valid_days: wholeOf(form.valid_days) || null,
  scope_ids: form.scope_type === 2 && products.length ? JSON.stringify(products.map(({ product_type, id }) => ({ type: product_type, id }))) : null,
  is_plaza: isPlaza ? 1 : 0,
})

/** What one claim is worth altogether: "100" or "12.50". */
export function packValue({ batch_size, discount_value }: CouponForm): string {
  const total = wholeOf(batch_size) * numberOf(discount_value)
  if (wholeOf(batch_size) <= 1 || total <= 0) return '—'
  return Number.isInteger(total) ? shortYuan(total) : total.toFixed(2)
}
