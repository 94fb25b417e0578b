import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, gone, id, index, number, table, time, uniqueIndex } from '../../core/store/columns'

/** Whom a shop's staff brought by their code. Each member counts once for a shop, whoever of its staff comes next. */
export const promotions = table('promotions', {
  id: id(),
  shopId: number<ShopId>(),
  staffId: number(),
  memberId: number<MemberId>(),
  /** They had never been a member of the shop before. */
  isNew: flag(),
  /** In fen, what the shop sent them for joining. */
  packet: count<Fen>(),
  hasCoupon: flag(),
  at: time(),
}, row => [uniqueIndex('promotions_once').on(row.shopId, row.memberId), index('promotions_staff').on(row.staffId, row.id)])
gone(promotions, 'spentBefore')
export type Promotion = Row<typeof promotions>
