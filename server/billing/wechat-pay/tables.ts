import type { Fen } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, number, table, text, time, uniqueIndex } from '../../core/store/columns'

/** What somebody was asked to pay by WeChat, and for what. */
export const wechatOrders = table('wechatOrders', {
  id: id(),
  /** Known to the phone that was asked to pay, and to nobody else. */
  paySign: text().notNull(),
  purpose: text().notNull(),
  referenceId: number(),
  /** In fen. */
  amount: number<Fen>(),
  paid: flag(),
  at: time(),
}, row => [uniqueIndex('wechatOrders_sign').on(row.paySign)])
export type WechatOrder = Row<typeof wechatOrders>
