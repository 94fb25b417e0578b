import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { orders } from './tables'

export default {
  /** The first towns didn't note it. */
  'when orders were written off': (store: Store) => store.db.run(sql`update ${orders} set "doneAt" = "createdAt" where state = 'done' and "doneAt" is null`),
  /** Nothing read where exactly they were brought: the address says it. */
  'orders forget their coordinates': (store: Store) => {
    if (store.keeps(orders, 'place')) store.db.run(sql`alter table orders drop column place`)
  },
}
