import { type SQL, sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { NOBODY } from '../../identity/accounts/deleted'
import { members } from '../../identity/accounts/tables'
import { countClaims } from './sample'
import { claims, coupons } from './tables'

export default {
  /** Those of the sample town told of coupons that nobody had. */
  'coupons count what was claimed': countClaims,
  /** "满20减30" paid whole bills. Who has one not used yet keeps the sum. */
  'coupons take off less than their threshold': ({ db }: Store) => {
    db.run(sql`update ${coupons} set "minSpend" = ${above(sql`value`)} where ${reaches(sql`kind`, sql`value`, sql`"minSpend"`)}`)
    const [kind, value, minSpend] = ['kind', 'value', 'minSpend'].map(name => sql`terms ->> ${name}`)
    db.run(sql`update ${claims} set terms = json_set(terms, '$.minSpend', ${above(value)}) where "usedAt" is null and ${reaches(kind, value, minSpend)}`)
  },
  /** Those for some days ended at the minute at which they were claimed. Whose account was deleted gets none back. */
  'coupons hold to the end of their last day': ({ db }: Store) => {
    db.run(sql`update ${claims} set "validUntil" = date("validUntil", '+8 hours') || 'T15:59:59.000Z'
      where "usedAt" is null and "validUntil" is not null and "memberId" not in (select ${members.id} from ${members} where ${members.nickname} = ${NOBODY})`)
  },
}

/** The next whole yuan, in fen. */
export const above = (value: SQL) => sql`((${value}) / 100 + 1) * 100`
export const reaches = (kind: SQL, value: SQL, minSpend: SQL) => sql`(${kind}) in (1, 3) and (${minSpend}) > 0 and (${value}) >= (${minSpend})`
