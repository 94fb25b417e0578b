/** Fills a town until it is as big as a city: copies of its own shops, products and people, and what they would have done. */
import { type Column, getTableColumns, getTableName, type SQL, sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { members } from '../server/accounts/tables'
import { events } from '../server/app/tables'
import { refreshWordIndex } from '../server/full-text/word-index'
import { products } from '../server/products/tables'
import { reviews } from '../server/reviews/tables'
import { shops } from '../server/shops/tables'
import type { Store } from '../server/store'

export const size = { shops: 5_000, products: 50_000, members: 50_000, reviews: 100_000, events: 1_000_000 }

const SHOPS = 10_000

export function growTown(store: Store) {
  store.transaction(() => {
    const upTo = (count: number) => sql`(with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < ${count}) select n from numbers)`
    const copy = (table: SQLiteTable, count: number, changed: Record<string, SQL>) => {
      const columns = Object.entries(getTableColumns(table)) as [string, Column][]
      const values = columns.map(([field, column]) => changed[field] ?? sql`${column}`)
      const own = store.count(table)
      store.db.run(sql`insert into ${table} (${sql.join(columns.map(([field]) => sql.identifier(field)), sql`, `)})
        select ${sql.join(values, sql`, `)} from ${upTo(Math.ceil((count - own) / own))} join ${sql.identifier(getTableName(table))}`)
    }
    const away = (column: Column) => sql`${column} + (abs(random()) % 1000 - 500) / 2500.0`

    copy(members, size.members, { id: sql`null`, openid: sql`null`, guestDevice: sql`null` })
    // The copies of a shop keep its products: shop 10003 sells what shop 3 sells.
    copy(shops, size.shops, { id: sql`n * ${SHOPS} + ${shops.id}`, latitude: away(shops.latitude), longitude: away(shops.longitude), viewCount: sql`0` })
    copy(products, size.products, { id: sql`null`, shopId: sql`(n % 138 + 1) * ${SHOPS} + ${products.shopId}` })
    copy(reviews, size.reviews, { id: sql`null`, shopId: sql`(n % 138 + 1) * ${SHOPS} + ${reviews.shopId}`, memberId: sql`abs(random()) % 50000 + 1` })
    store.db.run(sql`insert into ${events} (type, "targetType", name, "shopId", "memberId", at)
      select 'view_merchant', 'merchant', '', abs(random()) % 36 + 1, abs(random()) % 50000 + 1, strftime('%Y-%m-%dT%H:%M:%fZ', 'now', '-' || n || ' seconds') from ${upTo(size.events)}`)
    refreshWordIndex(store)
  })
}
