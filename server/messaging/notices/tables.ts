import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, integer, number, table, text, time } from '../../core/store/columns'

/** A notice from a shop to one of its members. */
export const notices = table('notices', {
  id: id(),
  shopId: number<ShopId>(),
  memberId: number<MemberId>(),
  title: text().notNull(),
  text: text().notNull(),
  couponId: integer(),
  /** It is all about its coupon. */
  advert: flag(),
  /** Written by the AI in the shop's name. */
  byAi: flag(),
  read: flag(),
  /** By the member; the shop still sees what it sent. */
  deleted: flag(),
  at: time(),
}, row => [index('notices_member').on(row.memberId, row.read), index('notices_shop').on(row.shopId, row.at), index('notices_letters').on(row.memberId, row.shopId, row.at)])
export type Notice = Row<typeof notices>

/** A shop wrote by hand to one or many; how often it may is limited. */
export const sendings = table('sendings', { id: id(), shopId: number<ShopId>(), at: time() }, row => [index('sendings_shop').on(row.shopId, row.at)])
