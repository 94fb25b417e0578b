import { getTableColumns, getTableName, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { Call, Page, Paging } from '../../core/call'
import type { IdOf, Row, Store } from '../../core/store'
import type { products } from '../products/tables'
import { ofOpenShops } from '../shops/closed'
import type { shops } from '../shops/tables'
import { matching, refreshWordIndex, type Searched, type Wanted } from './word-index'

interface Search { kind: Searched; wanted: Wanted; where?: SQL; /** By default the best answers first. */ order?: SQL }

/** One page of what answers, chosen within the database: only its rows are read. */
export function findPage<Table extends typeof shops | typeof products>(call: Call<Paging>, table: Table, { kind, wanted, where, order }: Search): Page<Row<Table>> {
  const { store } = call
  refreshWordIndex(store)
  const { id, shopId = id } = getTableColumns(table) as Partial<Record<'shopId', SQLiteColumn>> & { id: SQLiteColumn }
  const found = wanted.length ? sql` join (${matching(kind, wanted)}) as found on found.id = ${id}` : sql``
  const from = sql`from ${sql.identifier(getTableName(table))}${found} where ${where ?? sql`true`} and ${ofOpenShops(shopId)}`
  const { page, limit } = call.part()
  const inOrder = sql.join([...order ? [order] : wanted.length ? [sql`found.weight desc`] : [], sql`${id}`], sql`, `)
  // What was searched for is counted on the way; a list counts by its index alone and stops at its page.
  const all = wanted.length ? sql`count(*) over ()` : sql`(select count(*) ${from})`
  const chosen = store.db.all<{ id: IdOf<Table>; total: number }>(sql`
    select ${id} as id, ${all} as total ${from} order by ${inOrder} limit ${limit} offset ${(page - 1) * limit}`)
  return { list: store.each(table, chosen.map(row => row.id)), total: chosen[0]?.total ?? countAll(store, from, page), page }
}

/** Past the last page no row tells how many there are. */
const countAll = ({ db }: Store, from: SQL, page: number) => page > 1 ? db.all<{ total: number }>(sql`select count(*) as total ${from}`)[0].total : 0
