import type { Tone } from '@/components/tints'
import type { Id } from '@/types/id'
import { clockText, toDate } from '@/utils/format'

export interface WeeklyReport {
  ai?: { summary?: string; trend?: string; highlights?: string[]; warnings?: string[] }
  metrics?: { orders?: number; orderChange?: number; revenue?: number; revChange?: number; newMembers?: number; totalMembers?: number; sleeping?: number }
  suggestedPlans?: SuggestedPlan[]
}

export interface SuggestedPlan {
  type: string
  title: string
  reason?: string
  target_count?: number
  estimated_count?: number
  /** Under which it was saved: another try goes on with that one. */
  id?: Id
}

export interface ActionPlan { id: Id; title: string; plan_type: string; status: string; created_at?: string; executed_count?: number }

export interface PlanReport { plan: ActionPlan; stats?: { sent?: number; opened?: number }; logs?: { id: Id; member_id: Id; status: string; sent_at?: string }[] }

export const planTypeLabel: Record<string, string> = { recall: '召回', birthday: '生日', promo: '促销', newbie: '新人' }

export const planStatus: Record<string, { name: string; progress: number; tone?: Tone }> = {
  pending: { name: '待确认', progress: 0, tone: 'warn' }, confirmed: { name: '已确认', progress: 0, tone: 'accent' }, executing: { name: '执行中', progress: 50, tone: 'accent' },
  completed: { name: '已完成', progress: 100, tone: 'good' }, cancelled: { name: '已取消', progress: 0 },
}

/** "12/3 9:05". */
export function shortTime(time?: string): string {
  const date = toDate(time)
  return date ? `${date.getMonth() + 1}/${date.getDate()} ${clockText(date).replace(/^0/, '')}` : ''
}
