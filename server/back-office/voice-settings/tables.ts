import type { ShopId } from '../../../src/types/numbers'
import { flag, id, integer, number, table, text, uniqueIndex } from '../../core/store/columns'

/** How a shop's phones announce payments. Quiet hours that begin and end together are none. */
export const voiceSettings = table('voiceSettings', {
  id: id(),
  shopId: number<ShopId>(),
  enabled: flag(true),
  template: text().notNull().default('{channel}收款{amount}元'),
  /** In percent. */
  volume: integer().notNull().default(80),
  quietFrom: text().notNull().default('00:00'),
  quietTo: text().notNull().default('00:00'),
}, row => [uniqueIndex('voiceSettings_shop').on(row.shopId)])
