/*
 * Declares the tables for a shop's knowledge and its sales scripts, and draws the row types from
 * them. Category and kind are plain text here, so whoever writes must check them against the lists
 * in `propose`.
 */
import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, flag, id, index, integer, number, table, text, time, words } from '../../core/store/columns'

/** What a shop wants its own adviser to know. */
export const knowledge = table('knowledge', {
  id: id(), shopId: number<ShopId>(), category: text().notNull(), title: text().notNull(), content: text().notNull(), tags: words(), byAi: flag(), at: time(),
}, row => [index('knowledge_shop').on(row.shopId, row.category)])
export type Knowledge = Row<typeof knowledge>

/** A few sentences that sell a product. */
export const scripts = table('scripts', {
  id: id(), shopId: number<ShopId>(), productId: integer(), kind: text().notNull(), content: text().notNull(), scene: words(), used: count(), byAi: flag(), at: time(),
}, row => [index('scripts_shop').on(row.shopId, row.kind)])
/**
 * A stored row; the `Script` in `propose` has only kind and content.
 */
export type Script = Row<typeof scripts>
