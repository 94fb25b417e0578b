import type { RowOf } from './call'

/** A coupon as its shop defines it. Money is in yuan; a number of -1 has no end, `scope_ids` is JSON text of the products that it is for. */
export type CouponTemplate = RowOf<'GET /api/merchant-coupon'>

/** What makes a new one, as the shop's pages send it. */
export type NewCoupon = Pick<CouponTemplate, 'title' | 'discount_type' | 'discount_value' | 'min_amount' | 'total_count' | 'per_limit'> & Record<string, unknown>
