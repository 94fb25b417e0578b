/** One number for the state of a shop's business, from the thirty days before today and plain rules. */
import { gte } from 'drizzle-orm'
import { aiUses } from '../ai-usage/tables'
import { shopFigures } from '../figures'
import { isAsleep, membersOf } from '../members/membership'
import { shops } from '../shops/tables'
import type { Store } from '../store'
import { dayAfter, dayOf, startOf } from '../town-time'
import { healthScores, type Dimensions, type HealthScore } from './tables'

const DAYS = 30

/** Nothing while there is nothing to judge: no sale, no member. */
export function healthOf(store: Store, shopId: number): HealthScore | undefined {
  const day = dayOf()
  const known = store.first(healthScores, { shopId, day })
  if (known) return known
  const dimensions = measure(store, shopId, day)
  if (!dimensions) return undefined
  const scores = Object.values(dimensions) as number[]
  const score = Math.round(scores.reduce((sum, value) => sum + value, 0) / scores.length)
  return store.add(healthScores, { shopId, day, score, dimensions })
}

const percent = (part: number, whole: number) => whole ? Math.max(0, Math.min(100, Math.round(part / whole * 100))) : 0

function measure(store: Store, shopId: number, today: string): Dimensions | undefined {
  const between = (from: number, to: number) => shopFigures(store, shopId, dayAfter(today, -from), dayAfter(today, -to))
  const [now, before] = [between(DAYS, 1), between(2 * DAYS, DAYS + 1)]
  if (!now.members && !now.sales && !before.sales) return undefined
  const awake = membersOf(store, shopId).filter(member => !isAsleep(member)).length
  const uses = store.count(aiUses, [{ shopId }, gte(aiUses.at, startOf(dayAfter(today, -DAYS)))])
  return {
    member_activity: percent(awake, now.members),
    // As much as the month before is 75.
    revenue_growth: before.takings ? percent(now.takings * 0.75, before.takings) : percent(now.takings, now.takings),
    // One newcomer for every ten members is all that one can wish for.
    new_customer: percent(now.newMembers * 10, now.members),
    // So is every other visitor who comes again.
    repurchase_rate: percent(now.repeatVisits * 2, now.visits),
    reputation: percent(store.find(shops, shopId)!.score, 5),
    // And the AI's help once a day.
    ai_usage: percent(uses, DAYS),
  }
}

const advice: Record<keyof Dimensions, string> = {
  member_activity: '建议给久未到店的会员发一条消息，请他们回来',
  revenue_growth: '建议策划一次营销活动，把营收带起来',
  new_customer: '建议请到店的顾客扫码入会，发展新会员',
  repurchase_rate: '建议给消费过的顾客发一张下次可用的优惠券',
  reputation: '建议请满意的顾客写下评价，并回复每一条意见',
  ai_usage: '建议多用AI建品、写话术和回答经营问题',
}

/** What its weakest side asks for. */
export function healthAdvice({ dimensions }: HealthScore): string {
  const [[weakest, value]] = (Object.entries(dimensions) as [keyof Dimensions, number][]).sort(([, a], [, b]) => a - b)
  return value < 75 ? advice[weakest] : '各项都很稳，照现在的节奏经营就好'
}

/** The level in the words of the merchant's desk; the same score has others in the report. */
export const healthLevel = ({ score }: HealthScore) => score >= 75 ? 'healthy' : score >= 50 ? 'warning' : 'poor'
