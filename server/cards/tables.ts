import type { Row } from '../store'
import { count, flag, id, index, integer, number, record, table, text, time, words } from '../store/columns'

/** 1 stored value, 2 a number of uses, 3 a period. */
export type CardKind = 1 | 2 | 3

/** A member card that a shop sells. */
export const cardTemplates = table('cardTemplates', {
  id: id(),
  shopId: number(),
  name: text().notNull(),
  kind: integer().$type<CardKind>().notNull(),
  price: number(),
  /** A stored-value card holds its value and the gift. */
  value: integer(),
  gift: integer(),
  uses: integer(),
  period: record<{ unit: 'day' | 'week' | 'month' | 'year'; count: number }>(),
  /** The service that a count or period card is for. */
  productId: integer(),
  /** After the purchase; 0 is without end. A period card goes by its period. */
  validDays: count(),
  description: words(),
  listed: flag(true),
  createdAt: time(),
}, row => [index('cardTemplates_shop').on(row.shopId)])
export type CardTemplate = Row<typeof cardTemplates>
