/** Fills a town until it is as big as a city: copies of its own shops, products and people, and three years of what they do. */
import { type Column, getTableColumns, getTableName, type SQL, sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { moves } from '../server/billing/money/tables'
import { refreshWordIndex } from '../server/catalog/full-text/word-index'
import { products } from '../server/catalog/products/tables'
import { shops } from '../server/catalog/shops/tables'
import type { Store } from '../server/core/store'
import { DAY } from '../server/core/town-time'
import { members, merchants } from '../server/identity/accounts/tables'
import { cardMoves, cards } from '../server/loyalty/cards/tables'
import { shopMembers } from '../server/loyalty/members/tables'
import { notices } from '../server/messaging/notices/tables'
import { reviews } from '../server/messaging/reviews/tables'
import { earnings } from '../server/onboarding/earnings/tables'
import { claims } from '../server/promotion/coupons/tables'
import { migrations } from '../server/runtime/folders'
import { orders } from '../server/sales/orders/tables'
import { payments } from '../server/sales/payments/tables'
import { recalculation } from '../server/sales/purchases/tables'
import { writeOffs } from '../server/sales/write-offs/tables'

const size = { shops: 5_000, products: 50_000, members: 50_000, reviews: 100_000 }

const SHOPS = 10_000

/** The shop with most members. */
const LARGEST = 1
const CLUB = 5_000
/** The sample's sixty days happen so often: the largest shop is paid 65,000 times in three years. */
const TIMES = 83
const DAYS = 3 * 365 - 60

export function growTown(store: Store) {
  store.transaction(() => {
    multiply(store)
    letTimePass(store)
    // What is kept of payments, purchases and earnings follows from them.
    for (const migration of ['earnings are added up', recalculation, 'every payment stands in the book']) migrations[migration](store)
    // The search knows what sells.
    refreshWordIndex(store)
  })
}

const upTo = (count: number) => sql`(with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < ${count}) select n from numbers)`
const someone = sql`abs(random()) % ${size.members} + 1`

/** `n` numbers the copies of a row. */
function copy(store: Store, table: SQLiteTable, times: number, changed: Record<string, SQL>) {
  const columns = Object.entries(getTableColumns(table)) as [string, Column][]
  const values = columns.map(([field, column]) => changed[field] ?? sql`${column}`)
  store.db.run(sql`insert into ${table} (${sql.join(columns.map(([field]) => sql.identifier(field)), sql`, `)})
    select ${sql.join(values, sql`, `)} from ${upTo(times)} join ${sql.identifier(getTableName(table))}`)
}

function multiply(store: Store) {
  const timesTo = (table: SQLiteTable, count: number) => Math.ceil(count / store.count(table)) - 1
  const away = (column: Column) => sql`${column} + (abs(random()) % 1000 - 500) / 2500.0`
  copy(store, members, timesTo(members, size.members), { id: sql`null`, openid: sql`null`, guestDevice: sql`null` })
  // The copies of a shop keep its products: shop 10003 sells what shop 3 sells.
  copy(store, shops, timesTo(shops, size.shops), {
    id: sql`n * ${SHOPS} + ${shops.id}`, latitude: away(shops.latitude), longitude: away(shops.longitude), viewCount: sql`0`,
  })
  const shopId = (column: Column) => sql`(n % 138 + 1) * ${SHOPS} + ${column}`
  copy(store, products, timesTo(products, size.products), { id: sql`null`, shopId: shopId(products.shopId) })
  copy(store, reviews, timesTo(reviews, size.reviews), { id: sql`null`, shopId: shopId(reviews.shopId), memberId: someone })
}

/** What happened in the sample's days happened before them, too, with others. */
function letTimePass(store: Store) {
  const id = sql`null`
  const memberId = sql`abs(random()) % ${CLUB} + 201`
  const earlier = (column: Column) => sql`strftime('%Y-%m-%dT%H:%M:%fZ', ${column}, '-' || (n * 101 % ${DAYS}) || ' days')`
  const again = (column: Column) => sql`${column} || '-' || n`

  store.change(shops, { id: store.all(merchants).map(({ shopId }) => shopId) }, { createdAt: new Date(Date.now() - 3 * 365 * DAY).toISOString() })
  copy(store, payments, TIMES, { id, memberId, claimId: id, number: again(payments.number), createdAt: earlier(payments.createdAt), paidAt: earlier(payments.paidAt) })
  copy(store, orders, TIMES, { id, memberId, claimId: id, number: again(orders.number), verifyCode: again(orders.verifyCode), createdAt: earlier(orders.createdAt), doneAt: earlier(orders.doneAt) })
  copy(store, writeOffs, TIMES, { id, memberId, at: earlier(writeOffs.at) })
  copy(store, claims, TIMES, { id, memberId, code: again(claims.code), claimedAt: earlier(claims.claimedAt), usedAt: earlier(claims.usedAt) })
  copy(store, cards, TIMES, { id: sql`n * 1000 + ${cards.id}`, memberId, number: again(cards.number), createdAt: earlier(cards.createdAt) })
  copy(store, cardMoves, TIMES, { id, memberId, cardId: sql`n * 1000 + ${cardMoves.cardId}`, at: earlier(cardMoves.at) })
  copy(store, earnings, TIMES, { id, at: earlier(earnings.at), month: sql`substr(${earlier(earnings.at)}, 1, 7)` })
  copy(store, notices, TIMES * 200, { id, memberId, couponId: id, shopId: sql`${LARGEST}`, at: earlier(notices.at) })
  copy(store, moves, TIMES, { id, at: earlier(moves.at) })
  store.db.run(sql`update ${moves} set balance = sums.balance
    from (select id, sum(amount) over (partition by purse, "ownerId" order by id) as balance from ${moves}) as sums where sums.id = ${moves.id}`)

  store.db.run(sql`insert or ignore into ${shopMembers} ("memberId", "shopId", "joinedAt", birthday)
    select "memberId", "shopId", min("paidAt"), '1990-' || substr(date('now', '-' || ("memberId" % 365) || ' days'), 6)
    from ${payments} where state = 'success' and "memberId" is not null and "shopId" = ${LARGEST} group by "memberId"`)
}
