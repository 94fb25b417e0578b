import type { Id } from './id'

/** 1 money off above a minimum, 2 a rate, 3 cash voucher, 4 gift, 5 red packet. */
export type CouponKind = 1 | 2 | 3 | 4 | 5

/** A coupon that can be claimed. Money is in yuan; what a rate's value means, `utils/coupon` knows. */
export interface Coupon {
  id: Id
  title: string
  business_id?: Id
  business_name: string
  category_name: string
  discount_type: CouponKind
  discount_value: number
  min_amount: number
  valid_end: string
  /** How many are left; unknown for some lists. */
  left?: number
  batch_size: number
  is_redpacket: boolean
  is_got: boolean
  /** Metres. */
  distance?: number
  rating?: number
  /** When it ends, as the list words it. */
  expire_text: string
}
