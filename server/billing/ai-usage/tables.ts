import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { flag, id, index, number, table, text, time, words } from '../../core/store/columns'
import type { QuotaKey, Scene } from './scenes'

/** The AI did something for a shop. What was refused cost nothing and has no row. */
export const aiUses = table('aiUses', {
  id: id(),
  shopId: number<ShopId>(),
  scene: text().$type<Scene>().notNull(),
  quota: text().$type<QuotaKey>().notNull(),
  /** What came of it, in a few words. */
  summary: words(),
  /** Taken from a bought pack, because the month's own were used up. */
  fromPack: flag(),
  at: time(),
}, row => [index('aiUses_shop').on(row.shopId, row.at), index('aiUses_quota').on(row.shopId, row.quota, row.fromPack, row.at)])
export type AiUse = Row<typeof aiUses>
