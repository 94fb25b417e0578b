/** How a member stands to a shop, by plain rules from what they have bought there: their stage, their scores, their segment. */
import { type Column, gte, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { SLEEPS_AFTER } from '../members/membership'
import { type ShopMember, shopMembers } from '../members/tables'

export type Stage = 'new' | 'active' | 'loyal' | 'dormant' | 'lost'

/** Without a purchase for so many days. */
const DORMANT = SLEEPS_AFTER / DAY
const LOST = 180
const NEW = 30
/** So many purchases bind somebody. */
const LOYAL = 10

/** They may have bought before they joined. */
export const lastSeen = ({ lastPurchaseAt = '', joinedAt }: Pick<ShopMember, 'lastPurchaseAt' | 'joinedAt'>) => lastPurchaseAt > joinedAt ? lastPurchaseAt : joinedAt
export const daysSince = (time: string, now = Date.now()) => Math.floor((now - Date.parse(time)) / DAY)

export function stageOf(member: ShopMember, now = Date.now()): Stage {
  const away = now - Date.parse(lastSeen(member))
  if (away > LOST * DAY) return 'lost'
  if (away > DORMANT * DAY) return 'dormant'
  if (now - Date.parse(member.joinedAt) < NEW * DAY) return 'new'
  return member.purchases >= LOYAL ? 'loyal' : 'active'
}

/** For how many days a member has been in their stage. It begins anew when a sleeping member comes back, even if they only `came` and bought nothing. Both lists hold times, in any order. */
export function daysInStage(member: ShopMember, bought: string[], came: string[], now = Date.now()): number {
  const stage = stageOf(member, now)
  const away = daysSince(lastSeen(member), now)
  if (stage === 'lost' || stage === 'dormant') return away - (stage === 'lost' ? LOST : DORMANT)
  const tenth = bought.toSorted().at(LOYAL - 1)
  const seen = [member.joinedAt, ...came.filter(at => at > member.joinedAt).sort()]
  const sinceReturn = daysSince(seen.findLast((at, index) => index && Date.parse(at) - Date.parse(seen[index - 1]) > DORMANT * DAY) ?? member.joinedAt, now)
  if (stage === 'new') return sinceReturn
  const bound = stage === 'loyal' && tenth ? daysSince(tenth, now) : Infinity
  return Math.min(sinceReturn, bound, daysSince(member.joinedAt, now) - NEW)
}

type Times = Record<'lastPurchaseAt' | 'joinedAt', Column>
const ago = (days: number) => new Date(Date.now() - days * DAY).toISOString()
/** `lastSeen` within the database. */
export const seenLast = ({ lastPurchaseAt, joinedAt }: Times = shopMembers) => sql`max(coalesce(${lastPurchaseAt}, ''), ${joinedAt})`

/** The same as conditions, so that a list of many members is chosen within the database. "active" holds the loyal ones too. */
export function inStage(stage: string, times: Times = shopMembers): SQL | undefined {
  const { joinedAt } = times
  const seen = seenLast(times)
  switch (stage) {
    case 'lost': return sql`${seen} < ${ago(LOST)}`
    case 'dormant': return sql`${seen} >= ${ago(LOST)} and ${seen} < ${ago(DORMANT)}`
    case 'new': return sql`${seen} >= ${ago(DORMANT)} and ${joinedAt} > ${ago(NEW)}`
    case 'active': return sql`${seen} >= ${ago(DORMANT)} and ${joinedAt} <= ${ago(NEW)}`
  }
}

/** How many of a shop's members stand where: every number of sleeping, lost or active ones is read here. */
export function stagesOf(store: Store, shopId: ShopId) {
  const stages = countStages(store, sql`${shopMembers} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null`)
  // Over sixty days without a purchase, however long.
  return { ...stages, asleep: stages.dormant + stages.lost }
}

/** The same of whoever else is asked for. */
export function countStages({ db }: Store, from: SQL, times?: Times) {
  const count = (stage: string) => sql`coalesce(sum(${inStage(stage, times)}), 0) as ${sql.identifier(stage)}`
  return db.get<Record<'total' | 'new' | 'active' | 'dormant' | 'lost', number>>(sql`select count(*) as total, ${sql.join(['new', 'active', 'dormant', 'lost'].map(count), sql`, `)} from ${from}`)
}

/** In whole percent; a shop without members has none. */
export const shareOf = (part: number, total: number) => total ? Math.round(part / total * 100) : 0

/** What the shop's members have spent on average, in fen. */
export function usualSpending(store: Store, shopId: ShopId): number {
  const [{ usual }] = store.db.all<{ usual: number | null }>(
    sql`select avg(${shopMembers.spent}) as usual from ${shopMembers} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null`,
  )
  return Math.max(1, usual ?? 0)
}

/** So many times what members usually spend makes somebody a "高价值" one, and so many purchases a regular. */
const VALUED = 2
const REGULAR = 7
export const isValued = (usual: number) => gte(shopMembers.spent, VALUED * usual)
export const isRegular = () => gte(shopMembers.purchases, REGULAR)

export const segments = ['重要价值', '重要发展', '重要保持', '重要挽留', '一般价值', '一般发展', '一般保持', '一般挽留'] as const
export type Segment = typeof segments[number]

export interface Scores { recency: number; frequency: number; money: number }

/** Each step that somebody reaches is a point: days since they bought, purchases, and what they spent beside what is usual. */
const steps = { recency: [120, 60, 30, 7], frequency: [2, 4, REGULAR, 12], money: [0.3, 0.7, 1, VALUED] }
const reached = (score: keyof Scores, isReached: (step: number) => boolean) => 1 + steps[score].filter(isReached).length

/** Each from 1 to 5. `usual` is what the shop's members have spent on average, in fen. */
export function scoresOf(member: ShopMember, usual: number, now = Date.now()): Scores {
  const [days, share] = [daysSince(lastSeen(member), now), member.spent / usual]
  return {
    recency: reached('recency', step => days <= step),
    frequency: reached('frequency', step => member.purchases >= step),
    money: reached('money', step => share >= step),
  }
}

/** How many of a shop's members have which scores, counted within the database. */
export function countScores({ db }: Store, shopId: ShopId, usual: number) {
  const points = (score: keyof Scores, isReached: (step: number) => SQL) => sql`1 + ${sql.join(steps[score].map(step => sql`(${isReached(step)})`), sql` + `)} as ${sql.identifier(score)}`
  return db.all<Scores & { count: number }>(sql`select
      ${points('recency', step => sql`${seenLast()} > ${ago(step + 1)}`)},
      ${points('frequency', step => gte(shopMembers.purchases, step))},
      ${points('money', step => sql`1.0 * ${shopMembers.spent} / ${usual} >= ${step}`)}, count(*) as count
    from ${shopMembers} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null group by 1, 2, 3`)
}

const GOOD = 4
const OFTEN = 3

/** One of eight: who spends much matters, who comes and comes often needs nothing. */
export function segmentOf({ recency, frequency, money }: Scores): Segment {
  const weight = money >= GOOD ? '重要' : '一般'
  if (recency >= GOOD) return `${weight}${frequency >= OFTEN ? '价值' : '发展'}`
  return `${weight}${frequency >= OFTEN ? '保持' : '挽留'}`
}

/** Whole tens of a percentage: 70 after sixty days without a purchase. */
export const churnRisk = (member: ShopMember, now = Date.now()) => Math.min(100, Math.round(daysSince(lastSeen(member), now) / DORMANT * 7) * 10)
export const repurchaseIntent = ({ recency, frequency }: Scores) => Math.min(100, recency * 10 + frequency * 10)
