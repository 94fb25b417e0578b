import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, integer, number, table, text, uniqueIndex } from '../../core/store/columns'

/** What a shop has settled for its red packets; until then it has the usual values. Sums are in fen, distances in metres. */
export const packetSettings = table('packetSettings', {
  id: id(),
  shopId: number<ShopId>(),
  /** One packet holds no more. */
  largest: integer().$type<Fen>().notNull().default(1000),
  // What the AI may hand out by itself.
  aiOn: flag(),
  aiDaily: integer().notNull().default(20),
  aiLargest: integer().$type<Fen>().notNull().default(500),
  aiRadius: integer().notNull().default(3000),
  aiTotal: integer().notNull().default(999),
}, row => [uniqueIndex('packetSettings_shop').on(row.shopId)])
export type PacketSettings = Row<typeof packetSettings>

/** Cash for residents near a shop. They know it by its coupon, which holds the title, the period and the number of packets. */
export const campaigns = table('campaigns', {
  id: id(),
  couponId: number(),
  shopId: number<ShopId>(),
  mode: text().$type<'fixed' | 'random' | 'ai'>().notNull(),
  /** What was put aside for all of it. */
  sum: number<Fen>(),
  radius: integer().notNull().default(3000),
  /** When what nobody had claimed went back. */
  closedAt: text(),
}, row => [uniqueIndex('campaigns_coupon').on(row.couponId), index('campaigns_shop').on(row.shopId, row.closedAt)])
export type Campaign = Row<typeof campaigns>

/** An envelope with a sum of its own, kept for a while for the resident who was shown it. */
export const packets = table('packets', {
  id: id(),
  couponId: number(),
  amount: number<Fen>(),
  memberId: integer().$type<MemberId>(),
  keptUntil: text(),
  claimed: flag(),
}, row => [index('packets_free').on(row.couponId, row.claimed, row.keptUntil), index('packets_member').on(row.memberId, row.couponId)])
export type Packet = Row<typeof packets>
