import type { Row } from '../store'
import { count, flag, id, index, integer, number, table, text, time, uniqueIndex } from '../store/columns'

/** 1 money off above a minimum, 2 a rate, 3 cash voucher, 4 gift, 5 red packet (cash). */
export type CouponKind = 1 | 2 | 3 | 4 | 5

export const coupons = table('coupons', {
  id: id(),
  /** Absent for the platform's own coupons. */
  shopId: integer(),
  title: text().notNull(),
  kind: integer().$type<CouponKind>().notNull(),
  /** Fen; for a rate the percent of the price that remains: 85 is 8.5折. */
  value: number(),
  minSpend: count(),
  /** -1 is without end. */
  total: integer().notNull().default(-1),
  claimed: count(),
  perMember: integer().notNull().default(1),
  /** How many a member gets with one claim. */
  batchSize: integer().notNull().default(1),
  validFrom: text(),
  validUntil: text(),
  /** Days of validity after the claim, in place of fixed dates. */
  validDays: integer(),
  /** Offered to everybody on the coupon square. */
  plaza: flag(true),
  active: flag(true),
  createdAt: time(),
}, row => [index('coupons_shop').on(row.shopId), index('coupons_plaza').on(row.plaza, row.active)])
export type Coupon = Row<typeof coupons>

/** A coupon in a member's hands. */
export const claims = table('claims', {
  id: id(),
  couponId: number(),
  memberId: number(),
  code: text().notNull(),
  validUntil: text(),
  usedAt: text(),
  claimedAt: time(),
}, row => [index('claims_member').on(row.memberId, row.couponId), index('claims_coupon').on(row.couponId), uniqueIndex('claims_code').on(row.code)])
export type Claim = Row<typeof claims>
