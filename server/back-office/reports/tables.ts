import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, index, integer, number, table, text, time, words } from '../../core/store/columns'

/** For some weeks the town's shops send each other customers under one name. */
export const allianceActivities = table('allianceActivities', { id: id(), name: text().notNull(), from: text().notNull(), until: text().notNull() })

/** Somebody sent a customer to another shop; that shop says what came of it. */
export const reports = table('reports', {
  id: id(),
  number: text().notNull(),
  /** 1: the customer buys; 2: they only came. */
  type: integer().$type<1 | 2>().notNull(),
  /** The one that the customer was sent to. */
  shopId: number<ShopId>(),
  /** Staff and partners' employees have numbers of their own, which meet. */
  reporterKind: text().$type<'staff' | 'employee'>().notNull(),
  reporterId: number(),
  /** The reporter's shop; a partner's employee has none. */
  fromShopId: integer().$type<ShopId>(),
  activityId: integer(),
  customerName: words(),
  customerPhone: words(),
  productName: words(),
  content: words(),
  /** In fen, as the reporter guessed. */
  estimate: number<Fen>(),
  /** Open ones end by themselves. */
  state: text().$type<'open' | 'confirmed' | 'rejected'>().notNull().default('open'),
  /** In fen, what the customer really paid there. */
  actual: integer().$type<Fen>(),
  actualDay: text(),
  /** What the shop said when it confirmed or refused. */
  answer: words(),
  answeredAt: text(),
  createdAt: time(),
}, row => [
  index('reports_shop').on(row.shopId, row.createdAt),
  index('reports_from').on(row.fromShopId, row.createdAt),
  index('reports_reporter').on(row.reporterKind, row.reporterId, row.createdAt),
])
export type Report = Row<typeof reports>
