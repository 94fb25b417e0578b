import { BookOpen, Bot, ChartNoAxesColumn, Compass, Megaphone, MessageCircle, Package, User } from '@lucide/vue'
import type { Component } from 'vue'
import { dayText } from '@/utils/format'

export interface AiConsumeOverview { total_calls?: number; calls_change?: number; quota_total?: number; quota_used?: number }
export interface TrendPoint { short_date: string; calls?: number }
export interface ServiceShare { service: string; calls: number; percent?: number }
export interface AiCall { time: string; status: number; service: string }

const services: Record<string, { name: string; sign: Component }> = {
  skerra: { name: 'AI军师🧭', sign: Compass },
  guide: { name: '问管家💬', sign: MessageCircle },
  business: { name: '生意经📊', sign: ChartNoAxesColumn },
  product: { name: 'AI建品📦', sign: Package },
  marketing: { name: 'AI营销📣', sign: Megaphone },
  member: { name: '会员AI👤', sign: User },
  knowledge: { name: '知识库📚', sign: BookOpen },
}
export const serviceOf = (key: string) => services[key] ?? { name: key, sign: Bot }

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
