import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, index, integer, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** What a resident and a shop write to each other; there is one for each two. */
export const conversations = table('conversations', {
  id: id(),
  memberId: number<MemberId>(),
  shopId: number<ShopId>(),
  /** How far each side has come, by the id of a message; what came up to the second it has deleted for itself. */
  memberReadTo: count(),
  memberDeletedTo: integer(),
  shopReadTo: count(),
  shopDeletedTo: integer(),
  /** Nobody can write any more, until the resident turns to the shop again. */
  ended: flag(),
  createdAt: time(),
}, row => [uniqueIndex('conversations_once').on(row.memberId, row.shopId), index('conversations_shop').on(row.shopId)])
export type Conversation = Row<typeof conversations>

/** With a coupon it is an offer. */
export const messages = table('messages', {
  id: id(), conversationId: number(), from: text().$type<'member' | 'shop'>().notNull(), text: text().notNull(), couponId: integer(), at: time(),
}, row => [index('messages_conversation').on(row.conversationId, row.id)])
export type Message = Row<typeof messages>
