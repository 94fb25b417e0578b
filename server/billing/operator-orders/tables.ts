import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, formerly, id, index, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** What a shop buys from the operator: AI packs, advertising. */
export const operatorOrders = table('operatorOrders', {
  id: id(),
  number: text().notNull(),
  shopId: number<ShopId>(),
  /** The kind of order in words, such as "AI额度". */
  kind: text().notNull(),
  name: text().notNull(),
  /** The same in the one word by which its seller knows it. */
  item: text(),
  quantity: count(),
  /** In fen. */
  amount: number<Fen>(),
  channel: text().$type<'wechat_app' | 'balance'>().notNull().default('wechat_app'),
  state: text().$type<'pending' | 'success' | 'fail' | 'closed' | 'cancelled' | 'refunded'>().notNull().default('pending'),
  createdAt: time(),
  paidAt: text(),
  refundedAt: text(),
}, row => [uniqueIndex('operatorOrders_number').on(row.number), index('operatorOrders_shop').on(row.shopId, row.state, row.id)])
formerly(operatorOrders, 'platformOrders')
export type OperatorOrder = Row<typeof operatorOrders>
