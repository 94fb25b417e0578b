import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { spentBefore, theirs, type Whose } from '../../sales/purchases/sums'
import { promotions } from './tables'

/** What they had spent before a staff member brought them is none of their doing. */
export function renewSpentBefore({ db }: Store, who: Whose) {
  db.run(sql`update ${promotions} set "spentBefore" = ${spentBefore(promotions)} where ${theirs(who, promotions)}`)
}
