/** The one computation of a shop's figures: every dashboard, report and answer reads it, so no two screens disagree. */
import { type Column, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, dayOfRow, monthOf, startOf } from '../../core/town-time'
import { cardMoves } from '../../loyalty/cards/tables'
import { shopMembers } from '../../loyalty/members/tables'
import { claims, coupons } from '../../promotion/coupons/tables'
import { orders } from '../orders/tables'
import { payments, received } from '../payments/tables'
import { visits } from '../purchases/tables'

export interface Figures {
  /** In fen, what the shop was paid: settled payments, cards and recharges sold. Using up a card is none. */
  takings: number
  /** How many payments, cards and recharges that were. */
  sales: number
  /** Placed on that day, whatever became of them and whichever day they are for: as the list behind the number shows them. */
  orders: number
  newMembers: number
  /** People who paid, used a card or had something written off, each once a day; and those of them who had been there before. */
  visits: number
  repeatVisits: number
  /** Without red packets, which are money at once. */
  couponsClaimed: number
  couponsUsed: number
}
export interface DayFigures extends Figures { day: string }
interface ShopFigures extends Figures {
  /** One for each day, the empty ones too. */
  days: DayFigures[]
  /** All who belong to the shop now. */
  members: number
}

/** Who sums years leaves out what takes longest. */
interface Choice {
  withVisits?: boolean
  /** Otherwise all days come as one, without visits. */
  byDay?: boolean
}

const none: Figures = { takings: 0, sales: 0, orders: 0, newMembers: 0, visits: 0, repeatVisits: 0, couponsClaimed: 0, couponsUsed: 0 }
const names = Object.keys(none) as (keyof Figures)[]

/** What counts: which records, whose they are, and when it happened. */
interface Source { from: SQL; shop: Column; time: Column; only: SQL; sums: Partial<Record<keyof Figures, SQL>> }

const each = sql`count(*)`
const givenOut = sql`${claims} join ${coupons} on ${coupons.id} = ${claims.couponId}`
const sources: Source[] = [
  { from: sql`${payments}`, shop: payments.shopId, time: payments.paidAt, only: sql`${payments.state} = 'success'`, sums: { takings: sql`sum(${received})`, sales: each } },
  {
    from: sql`${cardMoves}`, shop: cardMoves.shopId, time: cardMoves.at, only: sql`${cardMoves.kind} in ('sale', 'recharge') and ${cardMoves.paid} > 0`,
    sums: { takings: sql`sum(${cardMoves.paid})`, sales: each },
  },
  { from: sql`${orders}`, shop: orders.shopId, time: orders.createdAt, only: sql`true`, sums: { orders: each } },
  { from: sql`${shopMembers}`, shop: shopMembers.shopId, time: shopMembers.joinedAt, only: sql`${shopMembers.leftAt} is null`, sums: { newMembers: each } },
  { from: givenOut, shop: coupons.shopId, time: claims.claimedAt, only: sql`${coupons.kind} <> 5`, sums: { couponsClaimed: each } },
  { from: givenOut, shop: claims.usedShopId, time: claims.usedAt, only: sql`${coupons.shopId} = ${claims.usedShopId}`, sums: { couponsUsed: each } },
]

/** From the first day to the last, both as "2026-12-22" and included. */
export function shopFigures(store: Store, shopId: ShopId, from: string, to: string, { withVisits = true, byDay = true }: Choice = {}): ShopFigures {
  const days = new Map<string, DayFigures>()
  for (let day = from, last = byDay ? to : from; day <= last; day = dayAfter(day, 1)) days.set(day, { day, ...none })
  const dayIn = (time: Column) => byDay ? dayOfRow(time) : sql`${from}`
  const [start, end] = [startOf(from), startOf(dayAfter(to, 1))]
  const during = (time: Column) => sql`${time} >= ${start} and ${time} < ${end}`
  const note = (query: SQL) => {
    for (const { day, ...figures } of store.db.all<Record<keyof Figures, number | null> & { day: string }>(query)) {
      const known = days.get(day)!
      // A sum of nothing is null.
      for (const [name, value] of Object.entries(figures) as [keyof Figures, number | null][]) known[name] += value ?? 0
    }
  }
  for (const { from: records, shop, time, only, sums } of sources) {
    const figures = Object.entries(sums).map(([name, sum]) => sql`${sum} as ${sql.identifier(name)}`)
    // By its place: "day" would be a column where the table has one. Years are summed as they lie, without sorting them into one group.
    const apart = byDay ? sql`group by 1` : sql``
    note(sql`select ${dayIn(time)} as day, ${sql.join(figures, sql`, `)} from ${records} where ${shop} = ${shopId} and ${only} and ${during(time)} ${apart}`)
  }
  if (withVisits && byDay) note(comings(shopId, from, to))

  const list = [...days.values()]
  const total = Object.fromEntries(names.map(name => [name, sumOf(list, name)])) as unknown as Figures
  return { ...total, days: list, members: store.count(shopMembers, { shopId, leftAt: null }) }
}

export const sumOf = (days: DayFigures[], name: keyof Figures) => days.reduce((sum, day) => sum + day[name], 0)

/** Since the first of the month. */
export const newThisMonth = (store: Store, shopId: ShopId) => shopFigures(store, shopId, monthOf(dayOf()), dayOf(), { byDay: false }).newMembers

/** In fen, what came in with each sale. */
export const averageSale = ({ takings, sales }: Pick<Figures, 'takings' | 'sales'>) => sales ? Math.round(takings / sales) : 0

/** How many of the town's shops have less of it since that moment, in percent; a shop without any has least. */
export function aheadOf(store: Store, shopId: ShopId, name: Exclude<keyof Figures, 'visits' | 'repeatVisits'>, since: string): number {
  const parts = sources.filter(({ sums }) => name in sums).map(({ from, shop, time, only, sums }) =>
    sql`select ${shop} as shop, ${sums[name]!} as figure from ${from} where ${only} and ${time} >= ${since} group by 1`)
  const { own, reached } = store.db.get<{ own: number | null; reached: number }>(sql`
    with figures as (select shop, sum(figure) as figure from (${sql.join(parts, sql` union all `)}) group by shop),
      mine as (select figure from figures where shop = ${shopId})
    select (select figure from mine) as own, (select count(*) from figures where figure >= (select figure from mine)) as reached`)
  const all = store.count(shops)
  return own ? Math.round(Math.max(0, all - reached) / all * 100) : 0
}

/** Who got something on a day, and had got something before. */
function comings(shopId: ShopId, from: string, to: string): SQL {
  const here = sql`"shopId" = ${shopId} and "memberId" is not null and "gotAt" is not null`
  return sql`select day, count(*) as visits, count((select 1 from ${visits} as before where ${here} and before."memberId" = seen."memberId" and before.day < seen.day limit 1)) as repeatVisits
    from ${visits} as seen where ${here} and day between ${from} and ${to} group by day`
}
