/** Coupons that other areas make for a shop, such as a red packet or a welcome: no other folder writes the table. */
import { thresholdFault } from '../../../src/shared/coupon'
import type { ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { refuse } from '../../core/call'
import type { NewRow, Store } from '../../core/store'
import { couponValue } from './record'
import { type Coupon, coupons, type CouponTerms } from './tables'

export const makeCoupon = (store: Store, shopId: ShopId, made: Omit<NewRow<typeof coupons>, 'id' | 'shopId' | 'claimed'>): Coupon =>
  store.add(coupons, { ...made, shopId })

/** For whoever claims it from now on: those who hold it keep what they were promised. */
export function changeCoupon(store: Store, id: number, now: Partial<CouponTerms & Pick<Coupon, 'validDays' | 'active'>>) {
  store.change(coupons, id, now)
}

/** For terms that somebody typed. */
export function checkThreshold({ kind, value, minSpend }: Pick<Coupon, 'kind' | 'value' | 'minSpend'>) {
  const fault = thresholdFault({ discount_type: kind, discount_value: couponValue({ kind, value }), min_amount: inYuan(minSpend) })
  if (fault) refuse(fault)
}
