import type { Fen } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, number, older, table, text, time, uniqueIndex, words } from '../../core/store/columns'

/** What somebody was asked to pay by WeChat, and for what. */
export const wechatOrders = table('wechatOrders', {
  id: id(),
  /** Known to the phone that was asked to pay, and to nobody else. */
  paySign: text().notNull(),
  purpose: text().notNull(),
  referenceId: number(),
  /** In fen. */
  amount: number<Fen>(),
  /** The order's name at WeChat Pay; a simulated one has none. */
  number: words(),
  /** The number there of the shop that is paid; without it the operator is. */
  subMerchantId: text(),
  /** While it is "returning", the payer hasn't got the money back yet. */
  state: text().$type<'open' | 'paid' | 'failed' | 'returning' | 'returned'>().notNull().default('open'),
  /** Why the money goes back. */
  reason: text(),
  at: time(),
  /** Who hasn't paid by then shall not pay any more. */
  until: text().notNull(),
}, row => [uniqueIndex('wechatOrders_sign').on(row.paySign), index('wechatOrders_number').on(row.number), index('wechatOrders_state').on(row.state)])
older(wechatOrders, { state: 'case when paid then \'paid\' else \'failed\' end', until: 'at' })
export type WechatOrder = Row<typeof wechatOrders>
