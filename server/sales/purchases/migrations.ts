import { sql } from 'drizzle-orm'
import { withoutNotices } from '../../assistants/autopilot/rules'
import type { Store } from '../../core/store'
import { namePayments } from '../bookkeeping/entering'
import { ledgerEntries } from '../bookkeeping/tables'
import { footprints } from '../footprints/tables'
import { orders } from '../orders/tables'
import { recalculateAll, recalculateShop } from './recalculate'
import { recalculation, visits } from './tables'

export default {
  /** Sums were kept by adding to them, and began when somebody joined. */
  [recalculation](store: Store) {
    // Who only stood at a counter left nothing else.
    store.db.run(sql`insert or ignore into ${visits} ("shopId", "memberId", day, "stoodAt", bought) select "shopId", "memberId", date("lastAt", '+8 hours'), "lastAt", '[]' from ${footprints}`)
    recalculateAll(store, (store, shopId) => withoutNotices(store, shopId, () => recalculateShop(store, shopId)))
    for (const { id } of ordersWithoutName(store)) namePayments(store, store.find(orders, id)!)
  },
}

/** Their payments still wait in the shop's book to be named. */
const ordersWithoutName = ({ db }: Store) => db.all<{ id: number }>(sql`
  select distinct cast(substr(purchase.value ->> 'id', 7) as integer) as id
  from ${visits}, json_each(${visits.bought}) as purchase, json_each(purchase.value, '$.paidBy') as payer
  cross join ${ledgerEntries} on ${ledgerEntries.source} = 'payment' and ${ledgerEntries.sourceId} = cast(substr(payer.value, 9) as integer) and ${ledgerEntries.state} = 'pending'
  where purchase.value ->> 'id' like 'order-%' and payer.value like 'payment-%'`)
