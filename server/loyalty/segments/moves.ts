/** Who has come into another segment within a week, and on which day: what they had bought until each morning tells where they stood. */
import { gte, sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, startOf } from '../../core/town-time'
import { visits } from '../../sales/purchases/tables'
import { scoresOf, seenLast, type Segment, segmentOf } from '../customers/standing'
import { type ShopMember, shopMembers } from '../members/tables'

const DAYS = 7
/** Who bought nothing for longer has stood where they stand for longer too. */
const LOOKED_AT = DAYS + 31

/** What one of them got on one day. */
interface Bought { memberId: MemberId; gotAt: string; purchases: number; spent: Fen }
interface Move { member: ShopMember; before: Segment; segment: Segment; daysAgo: number }

/** The newest first. */
export function movesOf(store: Store, shopId: ShopId, usual: number): Move[] {
  const firstDay = dayAfter(dayOf(), -LOOKED_AT)
  const bought = new Map<number, Bought[]>()
  for (const visit of boughtSince(store, shopId, firstDay)) bought.set(visit.memberId, [...bought.get(visit.memberId) ?? [], visit])
  const mornings = Array.from({ length: DAYS }, (_, ago) => startOf(dayAfter(dayOf(), -ago)))
  return store.all(shopMembers, [{ shopId, leftAt: null }, gte(seenLast(), startOf(firstDay))]).flatMap(member => {
    const segment = segmentOf(scoresOf(member, usual))
    const days = bought.get(member.memberId) ?? []
    const segmentThen = (morning: string) => member.joinedAt < morning ? segmentOf(scoresOf(standingThen(member, days, morning), usual, Date.parse(morning))) : undefined
    const daysAgo = mornings.findIndex(morning => segmentThen(morning) !== segment)
    const before = segmentThen(mornings[daysAgo])
    return before ? [{ member, before, segment, daysAgo }] : []
  }).sort((a, b) => a.daysAgo - b.daysAgo)
}

/** Their record as it was, without what they have bought since. */
function standingThen(member: ShopMember, days: Bought[], morning: string): ShopMember {
  const since = days.filter(({ gotAt }) => gotAt >= morning)
  if (!since.length) return member
  const sum = (name: 'purchases' | 'spent') => since.reduce((all, day) => all + day[name], 0)
  const lastPurchaseAt = days.findLast(({ gotAt }) => gotAt < morning)?.gotAt
  return { ...member, purchases: member.purchases - sum('purchases'), spent: member.spent - sum('spent'), lastPurchaseAt }
}

const boughtSince = ({ db }: Store, shopId: ShopId, firstDay: string) => db.all<Bought>(sql`
  select ${visits.memberId} as memberId, ${visits.gotAt} as gotAt, ${visits.purchases} as purchases, ${visits.spent} as spent from ${visits}
  where ${visits.shopId} = ${shopId} and ${visits.day} >= ${firstDay} and ${visits.memberId} is not null and ${visits.gotAt} is not null order by ${visits.day}`)
