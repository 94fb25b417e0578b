import { dayText } from '@/shared/format'
import type { DataOf, RowOf } from '@/types/call'

export type AiConsumeOverview = DataOf<'GET /api/ai-quota/consume-overview'>
export type TrendPoint = RowOf<'GET /api/ai-quota/consume-daily-trend'>
export type ServiceShare = RowOf<'GET /api/ai-quota/consume-by-service'>

/** Each name brings its sign. */
const services: Record<string, string | undefined> = {
  skerra: 'AI军师🧭', guide: '问管家💬', business: '生意经📊', product: 'AI建品📦', marketing: 'AI营销📣', member: '会员AI👤', knowledge: '知识库📚',
}
export const serviceName = (key: string) => services[key] ?? `${key}🤖`

/** How much of its quota a shop has used, at most all of it. */
export const quotaPercent = ({ quota_total, quota_used = 0 }: AiConsumeOverview) => quota_total ? Math.min(100, Math.round(quota_used / quota_total * 100)) : 0

/** Of 200, so that no day is without a bar. */
export const barHeight = (calls: number | undefined, most: number) => Math.max(10, Math.round((calls || 0) / Math.max(1, most) * 200))

const DAY = 24 * 3600 * 1000
const dayBefore = (days: number) => new Date(Date.now() - days * DAY)

export const dateOptions = () => Array.from({ length: 30 }, (_, index) => {
  const date = dayBefore(index)
  return { value: dayText(date), name: ['今日', '昨日'][index] ?? `${date.getMonth() + 1}月${date.getDate()}日` }
})

export function dayName(day: string): string {
  if (!day || day === dayText(new Date())) return '今日'
  return day === dayText(dayBefore(1)) ? '昨日' : day
}
