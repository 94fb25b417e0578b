import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { been, theirs, type Whose } from '../purchases/sums'
import { visits } from '../purchases/tables'
import { footprints } from './tables'

/** What visits at a shop come to; without any, nothing is left of somebody there. */
export function renewFootprints({ db }: Store, who: Whose) {
  db.run(sql`delete from ${footprints} where ${theirs(who, footprints)}
    and not exists (select 1 from ${visits} where ${visits.shopId} = ${footprints.shopId} and ${visits.memberId} = ${footprints.memberId})`)
  db.run(sql`insert into ${footprints} ("memberId", "shopId", visits, spent, "lastAt")
    select ${visits.memberId}, ${visits.shopId}, ${been} from ${visits} where ${theirs(who, visits)} group by ${visits.memberId}
    on conflict ("memberId", "shopId") do update set visits = excluded.visits, spent = excluded.spent, "lastAt" = excluded."lastAt"`)
}
