import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { above, reaches } from '../coupons/migrations'
import { coupons } from '../coupons/tables'
import { welcomes } from './tables'

export default {
  'welcomes take off less than their threshold': ({ db }: Store) => {
    db.run(sql`update ${welcomes} set "minSpend" = ${above(sql`value`)} where ${reaches(sql`kind`, sql`value`, sql`"minSpend"`)}`)
  },
  /** Its shop neither saw nor managed the one that was made of its own words. */
  'what newcomers get stands among the coupons of their shop': (store: Store) => {
    store.db.run(sql`update ${welcomes} set "couponId" = null where "couponId" not in (select id from ${coupons})`)
    if (store.keeps(coupons, 'hidden')) store.db.run(sql`update ${welcomes} set "ownId" = (select id from ${coupons} where hidden = 1 and "shopId" = ${welcomes.shopId})`)
  },
}
