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
    if (!store.keeps(coupons, 'hidden')) return
    const made = sql`hidden = 1 and "shopId" in (select "shopId" from ${welcomes} where "couponId" is null)`
    store.db.run(sql`update ${coupons} set (title, kind, value, "minSpend", "validDays") =
      (select title, kind, value, "minSpend", "validDays" from ${welcomes} where "shopId" = ${coupons.shopId}) where ${made}`)
    store.db.run(sql`update ${welcomes} set "couponId" = (select id from ${coupons} where hidden = 1 and "shopId" = ${welcomes.shopId}) where "couponId" is null`)
  },
}
