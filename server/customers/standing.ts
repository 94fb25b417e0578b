/** How a member stands to a shop, by plain rules from what he has bought there: his stage, his scores, his segment. */
import { type Column, gte, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../src/types/numbers'
import { SLEEPS_AFTER } from '../members/membership'
import { type ShopMember, shopMembers } from '../members/tables'
import type { Store } from '../store'
import { DAY } from '../town-time'

export type Stage = 'new' | 'active' | 'loyal' | 'dormant' | 'lost'

/** Without a purchase for so many days. */
const DORMANT = SLEEPS_AFTER / DAY
const LOST = 180
const NEW = 30
/** So many purchases bind somebody. */
const LOYAL = 10

const lastSeen = ({ lastPurchaseAt, joinedAt }: Pick<ShopMember, 'lastPurchaseAt' | 'joinedAt'>) => lastPurchaseAt ?? joinedAt
export const daysSince = (time: string, now = Date.now()) => Math.floor((now - Date.parse(time)) / DAY)

export function stageOf(member: ShopMember, now = Date.now()): Stage {
  const away = now - Date.parse(lastSeen(member))
  if (away > LOST * DAY) return 'lost'
  if (away > DORMANT * DAY) return 'dormant'
  if (now - Date.parse(member.joinedAt) < NEW * DAY) return 'new'
  return member.purchases >= LOYAL ? 'loyal' : 'active'
}

/** The same as conditions, so that a list of many members is chosen within the database. "active" holds the loyal ones too. */
export function inStage(stage: string, { lastPurchaseAt, joinedAt }: Record<'lastPurchaseAt' | 'joinedAt', Column> = shopMembers): SQL | undefined {
  const ago = (days: number) => new Date(Date.now() - days * DAY).toISOString()
  const seen = sql`coalesce(${lastPurchaseAt}, ${joinedAt})`
  switch (stage) {
    case 'lost': return sql`${seen} < ${ago(LOST)}`
    case 'dormant': return sql`${seen} >= ${ago(LOST)} and ${seen} < ${ago(DORMANT)}`
    case 'new': return sql`${seen} >= ${ago(DORMANT)} and ${joinedAt} > ${ago(NEW)}`
    case 'active': return sql`${seen} >= ${ago(DORMANT)} and ${joinedAt} <= ${ago(NEW)}`
  }
}

/** How many of a shop's members stand where: every number of sleeping, lost or active ones is read here. */
export function stagesOf({ db }: Store, shopId: ShopId) {
  const count = (stage: string) => sql`coalesce(sum(${inStage(stage)}), 0) as ${sql.identifier(stage)}`
  const stages = db.get<Record<'total' | 'new' | 'active' | 'dormant' | 'lost', number>>(sql`select count(*) as total, ${sql.join(['new', 'active', 'dormant', 'lost'].map(count), sql`, `)}
    from ${shopMembers} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null`)
  // Over sixty days without a purchase, however long.
  return { ...stages, asleep: stages.dormant + stages.lost }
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

/** Each from 1 to 5. `usual` is what the shop's members have spent on average, in fen. */
export function scoresOf(member: ShopMember, usual: number, now = Date.now()) {
  const rank = (value: number, steps: number[]) => 1 + steps.filter(step => value >= step).length
  return {
    recency: rank(-daysSince(lastSeen(member), now), [-120, -60, -30, -7]),
    frequency: rank(member.purchases, [2, 4, REGULAR, 12]),
    money: rank(member.spent / usual, [0.3, 0.7, 1, VALUED]),
  }
}
type Scores = ReturnType<typeof scoresOf>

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
