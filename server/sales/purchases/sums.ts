import { type Column, sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { visits } from './tables'

/** One customer of a shop, or all of them. */
export interface Whose { shopId: ShopId; memberId?: MemberId }

/** Those rows of a table that are theirs. */
export const theirs = ({ shopId, memberId }: Whose, table: { shopId: Column; memberId: Column }) =>
  sql`${table.shopId} = ${shopId} and ${table.memberId} ${memberId === undefined ? sql`is not null` : sql`= ${memberId}`}`

/** Who it was, in rankings: anybody can make up guests, so all of them are one. */
export const customer = sql`coalesce((select ${members.id} from ${members} where ${members.id} = ${visits.memberId} and ${members.guestDevice} is null), 0)`

const spent = sql`coalesce(sum(${visits.spent}), 0) as spent`
/** What somebody's visits come to: what a shop keeps with its members, and what their footprints hold. */
export const bought = sql`coalesce(sum(${visits.purchases}), 0) as purchases, ${spent}, min(${visits.bought} ->> '$[0].at') as first, max(${visits.gotAt}) as last`
export const been = sql`count(*) as visits, ${spent}, coalesce(max(max(coalesce(${visits.gotAt}, ''), coalesce(${visits.stoodAt}, ''))), '') as lastAt`

export function sumsOf({ db }: Store, shopId: ShopId, memberId: MemberId) {
  const { visits: count, lastAt, purchases, spent, first, last } = db.get<{ visits: number; lastAt: string; purchases: number; spent: Fen; first: string | null; last: string | null }>(
    sql`select ${bought}, ${been} from ${visits} where ${theirs({ shopId, memberId }, visits)}`,
  )
  return { bought: { purchases, spent, firstPurchaseAt: first ?? undefined, lastPurchaseAt: last ?? undefined }, been: { visits: count, lastAt, spent } }
}
