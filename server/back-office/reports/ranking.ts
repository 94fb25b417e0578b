/** Who sends the others most, as those confirmed: shops, and the people who work for them. Partners' employees stand in no ranking. */
import { and, eq, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { shops } from '../../catalog/shops/tables'
import type { MerchantCall, Paging } from '../../core/call'
import { choiceOf } from '../../core/choices'
import { staff } from '../../identity/accounts/tables'
import { rowsIn } from '../../tools/geography/regions'
import { reports } from './tables'

interface Ranked extends Paging { district_code?: string; city_code?: string; sort?: string; keyword?: string }

interface Row { id: number; shopId: ShopId; signed_count: number; visited_count: number; total_visits: number; amount: number }

const orders: Record<string, SQL> = { amount: sql`amount`, orders: sql`signed_count`, visits: sql`total_visits` }
const badges = ['🥇', '🥈', '🥉']

/** Places are counted before the search, so that a name keeps its own. */
function rank<Own extends object>(call: MerchantCall<Ranked>, whose: SQL, nameOf: (row: Row) => string, fieldsOf: (row: Row) => Own) {
  const { merchant, store } = call
  const area = merchant && rowsIn(shops.districtCode, call.text('district_code') || call.text('city_code'))
  const rows = store.db.all<Row>(sql`select ${whose} as id, ${reports.fromShopId} as shopId, count(*) as total_visits,
    sum(${reports.type} = 1) as signed_count, sum(${reports.type} = 2) as visited_count, sum(coalesce(${reports.actual}, 0)) as amount
    from ${reports} join ${shops} on ${shops.id} = ${reports.fromShopId}
    where ${and(eq(reports.state, 'confirmed'), eq(reports.reporterKind, 'staff'), eq(shops.closed, false), area)}
    group by ${whose} order by ${choiceOf(orders, call.text('sort')) ?? orders.amount} desc, amount desc, total_visits desc, id`)
  const keyword = call.text('keyword').toLowerCase()
  const found = rows.map((row, index) => ({ row, place: index + 1 })).filter(({ row }) => nameOf(row).toLowerCase().includes(keyword))
  const { list, total } = call.page(found)
  return {
    total, totalPages: Math.ceil(total / call.part().limit),
    list: list.map(({ row, place }) => ({
      rank: place, badge: badges[place - 1] ?? '', business_name: store.find(shops, row.shopId)?.name ?? '', ...fieldsOf(row),
      signed_count: row.signed_count, visited_count: row.visited_count, total_visits: row.total_visits, signed_amount: inYuan(row.amount),
    })),
  }
}

export const rankShops = (call: MerchantCall<Ranked>) => rank(call, sql`${reports.fromShopId}`,
  ({ id }) => call.store.find(shops, id)?.name ?? '', ({ id }) => ({ business_id: id, staff_count: call.store.count(staff, { shopId: id, removedAt: null }) }))

export function rankStaff(call: MerchantCall<Ranked>) {
  const nameOf = ({ id }: Row) => call.store.find(staff, id)?.name ?? ''
  return rank(call, sql`${reports.reporterId}`, nameOf, row => ({ staff_id: row.id, staff_name: nameOf(row) }))
}
