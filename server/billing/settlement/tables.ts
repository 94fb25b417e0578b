import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, number, table, text, time, words } from '../../core/store/columns'

/** Where a shop's takings are paid out. */
export const settlementAccounts = table('settlementAccounts', {
  id: id(),
  shopId: number<ShopId>(),
  kind: text().$type<'wechat' | 'alipay' | 'bank'>().notNull(),
  holder: text().notNull(),
  /** Locked: a copy of the database alone doesn't show it. */
  number: text().notNull(),
  bank: words(),
  branch: words(),
  isDefault: flag(),
  createdAt: time(),
}, row => [index('settlementAccounts_shop').on(row.shopId)])
export type SettlementAccount = Row<typeof settlementAccounts>
