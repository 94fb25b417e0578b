import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { count, id, list, number, table, text, time, uniqueIndex, words } from '../../core/store/columns'

export type AdviceKind = 'member_recall' | 'birthday_care' | 'member_growth' | 'member_acquisition' | 'daily_operation'

/** Which part of the business it is about. */
export type AdviceSubject = 'member' | 'product' | 'marketing' | 'operation'

/** What a shop was advised: one a day, which a newer one of the same day replaces. */
export const advices = table('advices', {
  id: id(), shopId: number<ShopId>(), day: text().notNull(), kind: text().$type<AdviceKind>().notNull(),
  about: text().$type<AdviceSubject>().notNull().default('operation'), score: count(),
  title: text().notNull(), content: words(), suggestion: words(), actions: list(), at: time(),
}, row => [uniqueIndex('advices_day').on(row.shopId, row.day)])
export type Advice = Row<typeof advices>
