/** Who was there, on which days, and what they bought. */
import { and, between, eq, isNotNull, sql } from 'drizzle-orm'
import type { MemberId } from '../../../../src/types/numbers'
import type { ShopMember } from '../../../loyalty/members/tables'
import { visits } from '../../../sales/purchases/tables'
import type { Days } from '../../../tools/hearing/period'
import { type Asked, isMeant } from '../question'

export interface Coming { day: string; memberId: MemberId; gotAt: string; purchases: number; spent: number; /** They had been there before. */ again: number }

/** Those whom the shop knows, each once a day. */
export const comingsOn = (asked: Asked, { from, to }: Pick<Days, 'from' | 'to'>): Coming[] => asked.store.db.all<Coming>(sql`
  select day, "memberId", "gotAt", purchases, spent, exists (select 1 from ${visits} as before
    where before."shopId" = seen."shopId" and before."memberId" = seen."memberId" and before.day < seen.day and before."gotAt" is not null) as again
  from ${visits} as seen where "shopId" = ${asked.shop.id} and "memberId" is not null and "gotAt" is not null and day between ${from} and ${to} order by "gotAt" desc`)
  .filter(({ gotAt }) => isMeant(asked, gotAt))

/** What one of them bought on these days. */
export function spentBy(asked: Asked, { memberId }: Pick<ShopMember, 'memberId'>, days: Days): { purchases: number; spent: number; /** When they were there last. */ last?: string } {
  const rows = asked.store.db.select({ at: visits.gotAt, day: visits.day, purchases: visits.purchases, spent: visits.spent }).from(visits)
    .where(and(eq(visits.shopId, asked.shop.id), eq(visits.memberId, memberId), isNotNull(visits.gotAt), between(visits.day, days.from, days.to))).all().filter(({ at }) => isMeant(asked, at!))
  return { purchases: rows.reduce((all, { purchases }) => all + purchases, 0), spent: rows.reduce((all, { spent }) => all + spent, 0), last: rows.map(({ at }) => at!).sort().at(-1) }
}
