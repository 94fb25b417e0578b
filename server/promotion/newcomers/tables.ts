import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, integer, number, table, text, time, uniqueIndex } from '../../core/store/columns'
import type { CouponKind } from '../coupons/tables'

/** What a shop gives to whoever joins it. */
export const welcomes = table('welcomes', {
  id: id(),
  shopId: number<ShopId>(),
  enabled: flag(),
  /** One of the shop's coupons: who deletes it gives nothing more. Absent until its own words below have made one. */
  couponId: integer(),
  /** The one that they made, which they also change. */
  ownId: integer(),
  title: text().notNull().default('新人专享优惠'),
  kind: integer().$type<CouponKind>().notNull().default(3),
  /** Fen, or for a rate the percent of the price that remain. */
  value: integer().notNull().default(500),
  minSpend: integer().$type<Fen>().notNull().default(2000),
  validDays: integer().notNull().default(30),
  message: text().notNull().default('欢迎成为我们的会员！'),
  points: count(),
  /** Fen. */
  balance: count<Fen>(),
  /** Whoever thinks of joining sees it. */
  shown: flag(true),
  text: text().notNull().default('入会即享新人专属优惠'),
}, row => [uniqueIndex('welcomes_shop').on(row.shopId)])
export type Welcome = Row<typeof welcomes>

/** Who has had it; leaving and joining again gives nothing more. */
export const welcomed = table('welcomed', {
  id: id(), shopId: number<ShopId>(), memberId: number<MemberId>(), at: time(),
}, row => [uniqueIndex('welcomed_once').on(row.shopId, row.memberId)])
