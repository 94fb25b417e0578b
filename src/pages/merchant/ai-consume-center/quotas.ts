/** The AI's quotas as the merchant sees them. */
import { Bot, Brain, Headset, MailOpen, MessageSquareQuote, PackagePlus, Tags, Target } from '@lucide/vue'
import type { Component } from 'vue'
import type { Tint } from '@/components/tints'

export interface AiQuota { total: number; remaining: number; used: number }
export type Quotas = Record<string, AiQuota>

interface QuotaLook { name: string; sign: Component; tint: Tint; /** What a pack costs, in yuan. */ packPrice: number }

export const quotaLooks: Record<string, QuotaLook> = {
  ai_advisor: { name: 'AI军师', sign: Brain, tint: 'violet', packPrice: 19 },
  ai_chat: { name: 'AI对话', sign: Bot, tint: 'blue', packPrice: 19 },
  ai_marketing: { name: 'AI执行', sign: Target, tint: 'cyan', packPrice: 29 },
  chat_sessions: { name: 'AI客服', sign: Headset, tint: 'orange', packPrice: 29 },
  inbox_messages: { name: '站内信', sign: MailOpen, tint: 'green', packPrice: 19 },
  ai_create_product: { name: 'AI建品', sign: PackagePlus, tint: 'orange', packPrice: 29 },
  ai_scripts: { name: 'AI话术', sign: MessageSquareQuote, tint: 'red', packPrice: 19 },
  ai_member_tags: { name: 'AI标签', sign: Tags, tint: 'green', packPrice: 9 },
}

/** Which quotas have a row, and where. */
export const cruiseKeys = ['ai_marketing', 'ai_advisor']
export const toolKeys = ['ai_create_product', 'ai_scripts', 'ai_member_tags', 'ai_chat']

const quota = (total: number, remaining: number): AiQuota => ({ total, remaining, used: total - remaining })

/** Stand in, marked as a sample, when the shop's own don't come. */
export const sampleQuotas: Quotas = {
  ai_marketing: quota(30, 25), ai_advisor: quota(10, 8), chat_sessions: quota(50, 45), inbox_messages: quota(100, 90),
  ai_create_product: quota(30, 28), ai_scripts: quota(10, 9), ai_member_tags: quota(20, 18), ai_chat: quota(20, 17),
}

/** Below this, a shop may buy more. */
export const LOW = 10

export interface ConsumeLog {
  id: number
  quotaKey: string
  quotaName?: string
  aiScene?: string
  status: string
  consumeType: string
  createdAt?: string
  responseSummary?: string
}

const sceneNames: Record<string, string> = {
  coupon: 'AI发券', push: 'AI推送', recall: 'AI召回', summary: '经营总结', compass: '罗盘解读', strategy: '策略推荐', roi: 'ROI预测', sleep_detect: '沉睡识别',
  retail: 'AI建零售品', menu: 'AI建菜品', generate: 'AI话术生成', auto_tag: 'AI打标', chat: 'AI对话', query: 'AI问数',
}
export const usageName = ({ quotaName, aiScene = '' }: ConsumeLog) => quotaName || sceneNames[aiScene] || aiScene || 'AI调用'

export interface TrendDay { label: string; calls: number }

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
