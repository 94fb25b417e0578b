/** How much each shop sold within thirty days: with every day, one leaves the count. */
import { sql } from 'drizzle-orm'
import type { ShopId } from '../../src/types/numbers'
import { cardMoves } from '../cards/tables'
import { orders } from '../orders/tables'
import { payments } from '../payments/tables'
import { noteReckoned } from '../shops/changes'
import { shops } from '../shops/tables'
import type { Store } from '../store'
import { DAY } from '../town-time'

/**
 * Counts successful payments, card uses and finished orders. An order that has a payment is left
 * out of the third part, or one sale would count twice.
 */
export function renewMonthlySales(store: Store) {
  const since = new Date(Date.now() - 30 * DAY).toISOString()
  const rows = store.db.all<{ shopId: ShopId; sales: number }>(sql`select shopId, count(*) as sales from (
    select ${payments.shopId} as shopId from ${payments} where ${payments.state} = 'success' and ${payments.paidAt} >= ${since}
    union all select ${cardMoves.shopId} from ${cardMoves} where ${cardMoves.kind} = 'use' and ${cardMoves.at} >= ${since}
    union all select ${orders.shopId} from ${orders} where ${orders.state} = 'done' and ${orders.doneAt} >= ${since}
      and not exists (select 1 from ${payments} where ${payments.orderId} = ${orders.id})) group by shopId`)
  const sold = new Map(rows.map(({ shopId, sales }) => [shopId, sales]))
  for (const { id, monthlySales } of store.db.select({ id: shops.id, monthlySales: shops.monthlySales }).from(shops).all()) {
    // The query returns no row for a shop that sold nothing, so the count falls back to 0; without
    // that, its last figure would stay for good.
    const sales = sold.get(id) ?? 0
    // Shops whose count is unchanged aren't written.
    if (sales !== monthlySales) noteReckoned(store, id, { monthlySales: sales })
  }
}
