import type { Row } from '../store'
import { id, list, number, table, text, time, uniqueIndex, words } from '../store/columns'

export type AdviceKind = 'member_recall' | 'birthday_care' | 'member_growth' | 'member_acquisition' | 'daily_operation'

/** What a shop was advised: one a day, which a newer one of the same day replaces. */
export const advices = table('advices', {
  id: id(), shopId: number(), day: text().notNull(), kind: text().$type<AdviceKind>().notNull(),
  title: text().notNull(), content: words(), suggestion: words(), actions: list(), at: time(),
}, row => [uniqueIndex('advices_day').on(row.shopId, row.day)])
export type Advice = Row<typeof advices>
