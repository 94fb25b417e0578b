/** What residents have bought, in one list however they paid for it. Its sum is what their shops remember as spent. */
import { type SQL, sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import type { Purchase } from './bought'
import { visits } from './tables'

export interface Bought { id: string; type: Purchase['type']; title: string; shopId: ShopId; at: string; amount: Fen }

/** What one of them has, at one shop or in the whole town. */
export const boughtBy = (memberId: MemberId, shopId?: ShopId): SQL => sql`
  select bought.value ->> 'id' as id, bought.value ->> 'type' as type, bought.value ->> 'title' as title, ${visits.shopId} as shopId, bought.value ->> 'at' as at, bought.value ->> 'amount' as amount
  from ${visits}, json_each(${visits.bought}) as bought where ${visits.memberId} = ${memberId} ${shopId ? sql`and ${visits.shopId} = ${shopId}` : sql``}`

/** What was handed over in these days and paid by nobody in the app: it was due at the counter, whose money nobody notes. */
export const dueAtCounter = ({ db }: Store, shopId: ShopId, { from, to }: { from: string; to: string }) => db.get<{ orders: number; sum: Fen }>(sql`
  select count(*) as orders, coalesce(sum(bought.value ->> 'rest'), 0) as sum from ${visits}, json_each(${visits.bought}) as bought
  where ${visits.shopId} = ${shopId} and ${visits.day} between ${from} and ${to} and bought.value ->> 'rest' > 0`)!
