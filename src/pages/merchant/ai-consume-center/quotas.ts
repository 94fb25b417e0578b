/** The AI's quotas as the merchant sees them. */
import { Bot, Brain, Headset, MailOpen, MessageSquareQuote, PackagePlus, Tags, Target } from '@lucide/vue'
import type { Component } from 'vue'
import type { Tint } from '@/components/tints'
import { aiQuotas, aiScenes, type QuotaKey } from '@/shared/ai-quotas'
import type { RowOf } from '@/types/call'

export interface AiQuota { total: number; remaining: number; used: number }
export type Quotas = Record<string, AiQuota>

const signs: Record<QuotaKey, [Component, Tint]> = {
  ai_advisor: [Brain, 'violet'],
  ai_chat: [Bot, 'blue'],
  ai_marketing: [Target, 'cyan'],
  chat_sessions: [Headset, 'orange'],
  inbox_messages: [MailOpen, 'green'],
  ai_create_product: [PackagePlus, 'orange'],
  ai_scripts: [MessageSquareQuote, 'red'],
  ai_member_tags: [Tags, 'green'],
}
/** Keys may come that this app doesn't know yet. */
export const quotaLooks: Record<string, { name: string; packPrice: number; sign: Component; tint: Tint } | undefined>
  = Object.fromEntries((Object.keys(aiQuotas) as QuotaKey[]).map(key => [key, { ...aiQuotas[key], sign: signs[key][0], tint: signs[key][1] }]))

/** Which quotas have a row, and where. */
export const cruiseKeys = ['ai_marketing', 'ai_advisor']
export const toolKeys = ['ai_create_product', 'ai_scripts', 'ai_member_tags', 'ai_chat']

/** Below this, a shop may buy more. */
export const LOW = 10

export type ConsumeLog = Partial<RowOf<'GET /api/ai-quota/consume-log'>>

export const sceneName = (scene = '') => (aiScenes as Record<string, string | undefined>)[scene] ?? scene
export const usageName = ({ quotaName, aiScene }: ConsumeLog) => quotaName || sceneName(aiScene) || 'AI调用'

interface TrendDay { label: string; calls: number }

/** What each day's calls were for, as far as the newest records tell. */
export function breakdown(days: TrendDay[], logs: ConsumeLog[]) {
  const counts = days.map(() => new Map<string, number>())
  for (const entry of logs) {
    const date = entry.createdAt?.slice(0, 10)
    const day = date ? days.findIndex(({ label }) => label.includes(date.slice(5)) || label === date) : -1
    if (day >= 0) counts[day].set(usageName(entry), (counts[day].get(usageName(entry)) ?? 0) + 1)
  }
  return days.map((day, index) => ({ ...day, uses: [...counts[index]].map(([name, count]) => ({ name, count })) }))
}
