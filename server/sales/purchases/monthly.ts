import { sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { noteCalculated } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayAfter, dayOf } from '../../core/town-time'
import { customer } from './sums'
import { visits } from './tables'

const DAYS = 30

/**
 * How much one shop, or each, sold within thirty days: with every day, one leaves the count. Towns rank their shops by it, so each customer
 * counts once a day: an owner who orders from the own shop, or pays it fen by fen, gains little.
 */
export function renewMonthlySales(store: Store, shopId?: ShopId) {
  const sold = sql`(select count(distinct case when ${visits.purchases} > 0 then ${visits.day} || ' ' || ${customer} end) from ${visits} where ${visits.shopId} = ${shops.id} and ${visits.day} > ${dayAfter(dayOf(), -DAYS)})`
  const changed = store.db.all<{ id: ShopId; sold: number }>(
    sql`select * from (select ${shops.id} as id, ${shops.monthlySales} as known, ${sold} as sold from ${shops} ${shopId ? sql`where ${shops.id} = ${shopId}` : sql``}) where known <> sold`,
  )
  for (const { id, sold } of changed) noteCalculated(store, id, { monthlySales: sold })
}
