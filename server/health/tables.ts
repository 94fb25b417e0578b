import type { Row } from '../store'
import { id, number, record, table, text, time, uniqueIndex } from '../store/columns'

/** Each from 0 to 100. */
export interface Dimensions {
  member_activity: number
  revenue_growth: number
  new_customer: number
  repurchase_rate: number
  reputation: number
  ai_usage: number
}

/** How a shop stands, computed once a day, so that every page shows the same. */
export const healthScores = table('healthScores', {
  id: id(), shopId: number(), day: text().notNull(), score: number(), dimensions: record<Dimensions>().notNull(), at: time(),
}, row => [uniqueIndex('healthScores_day').on(row.shopId, row.day)])
export type HealthScore = Row<typeof healthScores>
