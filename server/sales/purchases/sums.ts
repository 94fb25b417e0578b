import { sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { visits } from './tables'

/** What somebody's visits at a shop come to: what the shop keeps with its members, and what his footprints hold. */
export function sumsOf({ db }: Store, shopId: ShopId, memberId: MemberId) {
  const { purchases, spent, first, last, ...been } = db.get<{ visits: number; lastAt: string; purchases: number; spent: Fen; first: string | null; last: string | null }>(sql`
    select count(*) as visits, coalesce(max(max(coalesce(${visits.gotAt}, ''), coalesce(${visits.stoodAt}, ''))), '') as lastAt,
      coalesce(sum(${visits.purchases}), 0) as purchases, coalesce(sum(${visits.spent}), 0) as spent, min(${visits.bought} ->> '$[0].at') as first, max(${visits.gotAt}) as last
    from ${visits} where ${visits.shopId} = ${shopId} and ${visits.memberId} = ${memberId}`)
  return { bought: { purchases, spent, firstPurchaseAt: first ?? undefined, lastPurchaseAt: last ?? undefined }, been: { ...been, spent } }
}

/** In fen. */
export const spentUntil = ({ db }: Store, shopId: ShopId, memberId: MemberId, at: string): Fen => db.get<{ spent: Fen }>(sql`
  select coalesce(sum(bought.value ->> 'amount'), 0) as spent from ${visits}, json_each(${visits.bought}) as bought
  where ${visits.shopId} = ${shopId} and ${visits.memberId} = ${memberId} and bought.value ->> 'at' < ${at}`).spent
