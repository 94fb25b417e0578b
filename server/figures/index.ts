/** The one computation of a shop's figures: every dashboard reads it, so no two screens disagree. */
import { type Column, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../src/types/numbers'
import { cardMoves } from '../cards/tables'
import { claims, coupons } from '../coupons/tables'
import { shopMembers } from '../members/tables'
import { orders } from '../orders/tables'
import { payments, received } from '../payments/tables'
import type { Store } from '../store'
import { dayAfter, startOf } from '../town-time'
import { writeOffs } from '../write-offs/tables'

export interface Figures {
  /** In fen, what the shop was paid: settled payments, cards and recharges sold. Using up a card is none. */
  takings: number
  /** How many payments, cards and recharges that were. */
  sales: number
  /** Placed, and not cancelled since. */
  orders: number
  newMembers: number
  /** People who paid, used a card or had something written off, each once a day; and those of them who had been there before. */
  visits: number
  repeatVisits: number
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

/** From the first day to the last, both as "2026-12-22" and included. */
export function shopFigures(store: Store, shopId: ShopId, from: string, to: string, { withVisits = true, byDay = true }: Choice = {}): ShopFigures {
  const days = new Map<string, DayFigures>()
  for (let day = from, last = byDay ? to : from; day <= last; day = dayAfter(day, 1)) days.set(day, { day, ...none })
  const dayIn = (time: Column) => byDay ? dayOf(time) : sql`${from}`
  const [start, end] = [startOf(from), startOf(dayAfter(to, 1))]
  const during = (time: Column) => sql`${time} >= ${start} and ${time} < ${end}`
  const note = (query: SQL) => {
    for (const { day, ...figures } of store.db.all<Partial<DayFigures> & { day: string }>(query)) {
      const known = days.get(day)!
      for (const [name, value] of Object.entries(figures) as [keyof Figures, number][]) known[name] += value
    }
  }

  note(sql`select ${dayIn(payments.paidAt)} as day, sum(${received}) as takings,
    count(*) as sales from ${payments} where ${payments.shopId} = ${shopId} and ${payments.state} = 'success' and ${during(payments.paidAt)} group by day`)
  note(sql`select ${dayIn(cardMoves.at)} as day, sum(${cardMoves.paid}) as takings, count(*) as sales from ${cardMoves}
    where ${cardMoves.shopId} = ${shopId} and ${cardMoves.kind} in ('sale', 'recharge') and ${cardMoves.paid} > 0 and ${during(cardMoves.at)} group by day`)
  note(sql`select ${dayIn(orders.createdAt)} as day, count(*) as orders from ${orders}
    where ${orders.shopId} = ${shopId} and ${orders.state} in ('booked', 'done') and ${during(orders.createdAt)} group by day`)
  note(sql`select ${dayIn(shopMembers.joinedAt)} as day, count(*) as newMembers from ${shopMembers}
    where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null and ${during(shopMembers.joinedAt)} group by day`)
  note(sql`select ${dayIn(claims.usedAt)} as day, count(*) as couponsUsed from ${claims} where ${claims.usedShopId} = ${shopId} and ${during(claims.usedAt)} group by day`)
  note(sql`select ${dayIn(claims.claimedAt)} as day, count(*) as couponsClaimed from ${claims}
    where ${claims.couponId} in (select ${coupons.id} from ${coupons} where ${coupons.shopId} = ${shopId}) and ${during(claims.claimedAt)} group by day`)
  if (withVisits && byDay) note(visits(shopId, during))

  const list = [...days.values()]
  const sum = (name: keyof Figures) => list.reduce((all, day) => all + day[name], 0)
  const total = Object.fromEntries(Object.keys(none).map(name => [name, sum(name as keyof Figures)])) as unknown as Figures
  return { ...total, days: list, members: store.count(shopMembers, { shopId, leftAt: null }) }
}

/** The town's day of a moment: the records hold it in the world's time. */
const dayOf = (time: Column) => sql`date(${time}, '+8 hours')`

/** The moment at which a day of the town begins, as the records write it. */
const beginningOf = (day: SQL) => sql`strftime('%Y-%m-%dT%H:%M:%S', ${day}, '-8 hours')`

/** What shows that somebody was there. */
const traces = [
  { table: payments, time: payments.paidAt, only: sql`${payments.state} = 'success'` },
  { table: writeOffs, time: writeOffs.at, only: sql`true` },
  { table: cardMoves, time: cardMoves.at, only: sql`${cardMoves.kind} = 'use'` },
]

function visits(shopId: ShopId, during: (time: Column) => SQL): SQL {
  const seen = traces.map(({ table, time, only }) => sql`select ${table.memberId} as visitor, ${dayOf(time)} as day from ${table}
    where ${table.shopId} = ${shopId} and ${table.memberId} is not null and ${only} and ${during(time)}`)
  const before = traces.map(({ table, time, only }) => sql`exists (select 1 from ${table}
    where ${table.shopId} = ${shopId} and ${table.memberId} = visitor and ${only} and ${time} < ${beginningOf(sql`day`)})`)
  return sql`select day, count(*) as visits, sum(${sql.join(before, sql` or `)}) as repeatVisits
    from (${sql.join(seen, sql` union `)}) group by day`
}
