/*
 * Joins a coupon's worth, stock and period into one line; a part that comes out empty leaves no
 * bar behind.
 */
import type { RowOf } from '@/types/call'

export type PlazaCoupon = RowOf<'GET /api/merchant-coupon/plaza-list'>

/** "满30减5 | 总量不限 | 03-01~03-31" */
export function formatCouponMeta({ discount_type, discount_value, min_amount, total_count, valid_type, valid_days, valid_start, valid_end }: PlazaCoupon): string {
  const worth: Record<number, string> = { 1: `满${min_amount}减${discount_value}`, 2: `满${min_amount}打${discount_value}折`, 3: `抵扣${discount_value}元`, 4: '礼品券', 5: '红包' }
  // Dates appear only when both ends are set; slice(5) cuts the year, so "2026-03-01" becomes
  // "03-01".
  const period = valid_type === 2 && valid_days ? `领后${valid_days}天有效` : valid_type === 1 && valid_start && valid_end ? `${valid_start.slice(5)}~${valid_end.slice(5)}` : ''
  return [worth[discount_type], total_count === -1 ? '总量不限' : `总量${total_count}张`, period].filter(Boolean).join(' | ')
}
