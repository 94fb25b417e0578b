/** One score for how a shop does, from six sides, by plain rules from its own records. Every page that names it reads it here. */
import { gte } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { monthBegan } from '../../billing/ai-usage/quota'
import { aiUses } from '../../billing/ai-usage/tables'
import { subMerchantOf } from '../../billing/wechat-pay'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { stagesOf } from '../../loyalty/customers/standing'
import { shopFigures } from '../figures'

export type Dimension = 'member_activity' | 'revenue_growth' | 'new_customer' | 'repurchase_rate' | 'reputation' | 'ai_usage'

export interface Health {
  /** 0 to 100; 0 for a shop without any records yet. */
  score: number
  level: 'excellent' | 'good' | 'warning' | 'critical'
  summary: string
  /** Without what the app can't know: nobody notes what a shop is paid at its counter. */
  dimensions: Partial<Record<Dimension, number>>
}

const DAYS = 30
const weights: Record<Dimension, number> = { member_activity: 25, revenue_growth: 20, new_customer: 15, repurchase_rate: 20, reputation: 10, ai_usage: 10 }

const names: Record<Dimension, string> = {
  member_activity: '会员活跃', revenue_growth: '月营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用',
}
const levels = [[80, 'excellent', '经营状态很好'], [60, 'good', '经营平稳'], [40, 'warning', '有几处需要关注'], [0, 'critical', '需要尽快调整']] as const

const percent = (part: number, whole: number) => whole ? Math.max(0, Math.min(100, Math.round(part / whole * 100))) : 0

export function healthOf(store: Store, shopId: ShopId): Health {
  const today = dayOf()
  const before = shopFigures(store, shopId, dayAfter(today, 1 - 2 * DAYS), dayAfter(today, -DAYS), { byDay: false })
  const now = shopFigures(store, shopId, dayAfter(today, 1 - DAYS), today)
  const { members } = now
  const isPaidHere = subMerchantOf(store, shopId) !== undefined

  const scores: Health['dimensions'] = {
    member_activity: percent(members - stagesOf(store, shopId).asleep, members),
    // As much as before is 60.
    ...isPaidHere && { revenue_growth: now.takings ? Math.max(0, Math.min(100, Math.round(60 + (before.takings ? now.takings / before.takings - 1 : 0) * 100))) : 0 },
    // A tenth of all members within a month is full marks.
    new_customer: percent(now.newMembers * 10, members),
    ...(isPaidHere || now.visits > 0) && { repurchase_rate: percent(now.repeatVisits, now.visits) },
    reputation: Math.round((store.find(shops, shopId)?.score ?? 0) * 20),
    ai_usage: percent(store.count(aiUses, [{ shopId }, gte(aiUses.at, monthBegan())]), 20),
  }
  if (!members && !before.takings && !now.takings) return { score: 0, level: 'warning', summary: '还没有经营记录，开张后自动计算', dimensions: scores }

  const known = weakestFirst(scores)
  const weight = known.reduce((all, [name]) => all + weights[name], 0)
  const score = Math.round(known.reduce((all, [name, value]) => all + value * weights[name], 0) / weight)
  const [, level, words] = levels.find(([from]) => score >= from)!
  return { score, level, summary: `${words}，${names[known[0][0]]}还有提升空间`, dimensions: scores }
}

export const weakestFirst = (scores: Health['dimensions']) => (Object.entries(scores) as [Dimension, number][]).sort(([, a], [, b]) => a - b)
