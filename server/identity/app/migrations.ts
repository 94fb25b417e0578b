import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { members } from '../accounts/tables'

export default {
  /** Phones reported it, questions to the assistant included, and nothing read it. */
  'what residents do in the app is forgotten': (store: Store) => {
    store.db.run(sql`drop table if exists events`)
    if (store.keeps(members, 'lastPage')) store.db.run(sql`alter table members drop column "lastPage"`)
  },
}
