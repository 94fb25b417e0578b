import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, gone, id, index, integer, list, number, record, table, text, time, uniqueIndex } from '../../core/store/columns'

/** 1 money off above a minimum, 2 a rate, 3 cash voucher, 4 gift, 5 red packet (cash). */
export type CouponKind = 1 | 2 | 3 | 4 | 5

/** What a coupon holds for: 1 the whole shop, 2 some of its products, 3 some of its categories. */
export type ScopeKind = 1 | 2 | 3
export interface ScopeItem { type: string; id: number }

export const coupons = table('coupons', {
  id: id(),
  /** Absent for the operator's own coupons. */
  shopId: integer().$type<ShopId>(),
  title: text().notNull(),
  kind: integer().$type<CouponKind>().notNull(),
  /** Fen; for a rate the percent of the price that remains: 85 is 8.5折. */
  value: number(),
  minSpend: count<Fen>(),
  /** -1 is without end. */
  total: integer().notNull().default(-1),
  claimed: count(),
  perMember: integer().notNull().default(1),
  /** How many a member gets with one claim; `perMember` counts claims. */
  batchSize: integer().notNull().default(1),
  validFrom: text(),
  validUntil: text(),
  /** Days of validity after the claim, in place of fixed dates. */
  validDays: integer(),
  scopeKind: integer().$type<ScopeKind>().notNull().default(1),
  /** Without entries it is the whole shop, whatever the kind. */
  scope: list<ScopeItem>(),
  /** Offered to everybody on the coupon square. */
  plaza: flag(true),
  active: flag(true),
  createdAt: time(),
}, row => [index('coupons_shop').on(row.shopId), index('coupons_plaza').on(row.plaza, row.active)])
gone(coupons, 'hidden')
export type Coupon = Row<typeof coupons>

/** What was promised to whoever holds the coupon, however it changes later. */
export type CouponTerms = Pick<Coupon, 'title' | 'kind' | 'value' | 'minSpend' | 'validFrom' | 'scope'>

/** A coupon in a member's hands. */
export const claims = table('claims', {
  id: id(),
  couponId: number(),
  memberId: number<MemberId>(),
  code: text().notNull(),
  /** It came with the same claim as another one. */
  extra: flag(),
  terms: record<CouponTerms>(),
  /** The booking that it came with. */
  orderId: integer(),
  validUntil: text(),
  usedAt: text(),
  /** Where it was used: the operator's own coupons hold in every shop. */
  usedShopId: integer().$type<ShopId>(),
  claimedAt: time(),
}, row => [
  index('claims_member').on(row.memberId, row.couponId),
  index('claims_coupon').on(row.couponId, row.claimedAt),
  uniqueIndex('claims_code').on(row.code),
  index('claims_used').on(row.usedShopId, row.usedAt),
])
export type Claim = Row<typeof claims>
