import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, formerly, id, index, number, table, text, time } from '../../core/store/columns'

export const noticeKinds = ['system', 'activity', 'policy', 'other'] as const

/** What the operator writes to a shop. */
export const operatorNotices = table('operatorNotices', {
  id: id(),
  shopId: number<ShopId>(),
  kind: text().$type<typeof noticeKinds[number]>().notNull(),
  title: text().notNull(),
  text: text().notNull(),
  read: flag(),
  at: time(),
}, row => [index('operatorNotices_shop').on(row.shopId, row.read)])
formerly(operatorNotices, 'platformNotices')
export type OperatorNotice = Row<typeof operatorNotices>
