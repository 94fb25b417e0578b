/** What advice follows from: the last seven days beside the seven before, the members, and what sells. */
import { gt, type SQL, sql } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { subMerchantOf } from '../../billing/wechat-pay'
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, startOf } from '../../core/town-time'
import { stagesOf } from '../../loyalty/customers/standing'
import { shopMembers } from '../../loyalty/members/tables'
import { welcomeOffer } from '../../promotion/newcomers'
import { type Figures, shopFigures } from '../../sales/figures'
import { orders } from '../../sales/orders/tables'

const WEEK = 7
const MONTH = 30
const MOST_PRODUCTS = 3

export type Facts = ReturnType<typeof factsOf>

export function factsOf(store: Store, shopId: ShopId) {
  const today = dayOf()
  const week = shopFigures(store, shopId, dayAfter(today, 1 - WEEK), today)
  const before = shopFigures(store, shopId, dayAfter(today, 1 - 2 * WEEK), dayAfter(today, -WEEK))
  const isPaidHere = subMerchantOf(store, shopId) !== undefined
  const members = (where: SQL) => store.count(shopMembers, [{ shopId, leftAt: null }, where])
  const shelf = store.all(products, { shopId, deletedAt: null })
  const sold = new Map(soldSince(store, shopId, dayAfter(today, -MONTH)).map(({ productId, ...figures }) => [productId, figures]))
  const wanted = shelf.flatMap(({ id, name }) => sold.has(id) ? [{ name, ...sold.get(id)! }] : [])
  const onSale = shelf.filter(product => product.onSale)
  return {
    week, before,
    isPaidHere,
    /** Takings that lack what came in at the counter tell nothing of a shop's growth. */
    growth: (name: keyof Figures) => name === 'takings' && !isPaidHere ? 0 : growthOf(week[name], before[name]),
    members: week.members,
    welcomes: welcomeOffer(store, shopId).newbie_coupons.length > 0,
    asleep: stagesOf(store, shopId).asleep,
    birthdays: members(sql`substr(${shopMembers.birthday}, 6) = ${today.slice(5)}`),
    buyers: members(gt(shopMembers.purchases, 0)),
    onSale: onSale.length,
    offSale: shelf.length - onSale.length,
    /** By what they bring. */
    hot: wanted.toSorted((a, b) => b.revenue - a.revenue).slice(0, MOST_PRODUCTS),
    mostBooked: wanted.toSorted((a, b) => b.bookings - a.bookings).at(0)?.name,
    // What came onto the shelf since then has had no chance yet.
    slow: onSale.filter(({ id, createdAt }) => !sold.has(id) && createdAt < startOf(dayAfter(today, -MONTH))).slice(0, MOST_PRODUCTS).map(({ name, stock }) => ({ name, stock: stock ?? 0 })),
  }
}

/** In percent with one decimal; from nothing to something is 100. */
const growthOf = (now: number, before: number) => before ? Math.round((now - before) / before * 1000) / 10 : now ? 100 : 0

/** What was ordered of each product; payments at the counter don't say what for. */
const soldSince = (store: Store, shopId: ShopId, day: string) => store.db.all<{ productId: number; revenue: Fen; bookings: number }>(sql`
  select json_extract(line.value, '$.productId') as productId, sum(json_extract(line.value, '$.price') * json_extract(line.value, '$.quantity')) as revenue, count(distinct ${orders.id}) as bookings
  from ${orders}, json_each(${orders.lines}) as line
  where ${orders.shopId} = ${shopId} and ${orders.state} in ('booked', 'done') and ${orders.createdAt} >= ${startOf(day)} group by productId`)
