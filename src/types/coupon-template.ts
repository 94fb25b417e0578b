import type { CouponKind } from './coupon'

/** A coupon as its shop defines it. Money is in yuan. */
export interface CouponTemplate {
  id: number
  title: string
  discount_type: CouponKind
  discount_type_name: string
  discount_value: number
  min_amount: number
  /** -1 without end. */
  total_count: number
  issued_count: number
  /** How many are left; -1 without end. */
  remaining: number
  per_limit: number
  batch_size: number
  /** 1 a fixed period, 2 some days from the claim. */
  valid_type: 1 | 2
  valid_start?: string
  valid_end?: string
  valid_days?: number
  scope_type: 1 | 2 | 3
  scope_type_name: string
  /** JSON text of the products that it is for. */
  scope_ids: string | null
  /** 1 while it is handed out. */
  status: number
  status_name: string
  statusText: string
  statusColor: string
}

/** What makes a new one, as the shop's pages send it. */
export type NewCoupon = Pick<CouponTemplate, 'title' | 'discount_type' | 'discount_value' | 'min_amount' | 'total_count' | 'per_limit'> & Record<string, unknown>
