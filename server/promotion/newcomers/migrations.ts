import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { above, reaches } from '../coupons/migrations'
import { welcomes } from './tables'

export default {
  'welcomes take off less than their threshold': ({ db }: Store) => {
    db.run(sql`update ${welcomes} set "minSpend" = ${above(sql`value`)} where ${reaches(sql`kind`, sql`value`, sql`"minSpend"`)}`)
  },
}
