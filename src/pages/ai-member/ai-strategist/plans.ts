/*
 * Gives the strategist's plans and reports their types, derived from what the endpoints are
 * declared to answer, together with the labels, states and short times in which plans are shown.
 */
import type { Tone } from '@/components/tints'
import { clockText, toDate } from '@/shared/format'
import type { DataOf, RowOf } from '@/types/call'
import type { Id } from '@/types/id'

export type WeeklyReport = DataOf<'POST /api/action-plan/weekly-report'>

export type SuggestedPlan = WeeklyReport['suggestedPlans'][number] & {
  /** Under which it was saved: another try goes on with that one. */
  id?: Id
}

export type ActionPlan = RowOf<'GET /api/action-plan/plans'>

export type PlanReport = DataOf<'GET /api/action-plan/plan-report'>

export const planTypeLabel: Record<string, string> = { recall: '召回', birthday: '生日', promo: '促销', newbie: '新人' }

/**
 * Progress follows from the state and isn't measured: a plan being executed stands at 50 however
 * far it is. Keys are plain strings, so a state not listed finds nothing.
 */
export const planStatus: Record<string, { name: string; progress: number; tone?: Tone }> = {
  pending: { name: '待确认', progress: 0, tone: 'warn' }, confirmed: { name: '已确认', progress: 0, tone: 'accent' }, executing: { name: '执行中', progress: 50, tone: 'accent' },
  completed: { name: '已完成', progress: 100, tone: 'good' }, cancelled: { name: '已取消', progress: 0 },
}

/** "12/3 9:05". */
export function shortTime(time?: string): string {
  const date = toDate(time)
  // Months count from 0, hence the 1 added. One leading zero is cut from the clock, so 09:05
  // becomes 9:05. A time that gives no date becomes an empty text.
  return date ? `${date.getMonth() + 1}/${date.getDate()} ${clockText(date).replace(/^0/, '')}` : ''
}
