/** The records of which purchases follow, put together by residents and days. */
import { type Column, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { dayAfter, dayOf, dayOfRow, startOf } from '../../core/town-time'
import { cardMoves, cards } from '../../loyalty/cards/tables'
import { type Order, orders } from '../orders/tables'
import { receivedOf } from '../payments/settle'
import { payments } from '../payments/tables'
import { writeOffs } from '../write-offs/tables'
import type { Paid } from './pairs'

export interface DayAtShop {
  /** Unknown for who booked without a login, or paid cash. */
  memberId?: MemberId
  day: string
  orders: Order[]
  paid: Paid[]
  /** The latest of them all. */
  gotAt?: string
}

/** All days of some residents, or those of one day whom nobody knows. */
export type Customers = { memberId: MemberId | MemberId[]; since?: string } | { memberId?: undefined; day: string }

export function daysAt(store: Store, shopId: ShopId, who: Customers): DayAtShop[] {
  const whose = { shopId, memberId: who.memberId ?? null }
  const then = (time: Column) => 'day' in who ? sql`${time} >= ${startOf(who.day)} and ${time} < ${startOf(dayAfter(who.day, 1))}` : who.since ? sql`${time} >= ${who.since}` : undefined
  const days = new Map<string, DayAtShop>()
  const dayFor = (memberId: MemberId | undefined, at: string): DayAtShop => {
    const key = `${memberId} ${dayOf(at)}`
    const day = days.get(key) ?? { memberId, day: dayOf(at), orders: [], paid: [] }
    if (at > (day.gotAt ?? '')) day.gotAt = at
    days.set(key, day)
    return day
  }
  for (const order of store.all(orders, [{ ...whose, state: 'done' }, then(orders.doneAt)])) dayFor(order.memberId, order.doneAt!).orders.push(order)
  for (const payment of store.all(payments, [{ ...whose, state: 'success' }, then(payments.paidAt)])) {
    const { id, memberId, amount: price, paidAt: at = '' } = payment
    dayFor(memberId, at).paid.push({ id: `payment-${id}`, at, title: '到店消费', price, worth: receivedOf(payment) })
  }
  for (const { id, cardId, memberId, at, uses, worth } of store.all(cardMoves, [{ ...whose, kind: 'use' }, then(cardMoves.at)])) {
    const { name, productId } = store.find(cards, cardId)!
    dayFor(memberId, at).paid.push({ id: `card-${id}`, at, title: uses ? `${name} 使用${-uses}次` : name, price: worth, worth, productId })
  }
  // Who takes something for a coupon is there, whatever they pay.
  for (const { memberId, at } of store.all(writeOffs, [whose, sql`${writeOffs.claimId} is not null`, then(writeOffs.at)])) dayFor(memberId, at)
  return [...days.values()]
}

const AT_ONCE = 200

/** Everybody who ever got something there, some at a time: the whole past of a busy shop would fill the memory. */
export function customersOf({ db }: Store, shopId: ShopId): Customers[] {
  const known = db.all<{ memberId: MemberId | null; day: string | null }>(sql`
    select distinct "memberId", case when "memberId" is null then ${dayOfRow(sql`at`)} end as day from (
      select ${orders.memberId}, ${orders.doneAt} as at from ${orders} where ${orders.shopId} = ${shopId} and ${orders.state} = 'done'
      union all select ${payments.memberId}, ${payments.paidAt} from ${payments} where ${payments.shopId} = ${shopId} and ${payments.state} = 'success'
      union all select ${cardMoves.memberId}, ${cardMoves.at} from ${cardMoves} where ${cardMoves.shopId} = ${shopId} and ${cardMoves.kind} = 'use'
      union all select ${writeOffs.memberId}, ${writeOffs.at} from ${writeOffs} where ${writeOffs.shopId} = ${shopId} and ${writeOffs.claimId} is not null)`)
  const residents = known.flatMap(({ memberId }) => memberId ?? [])
  const groups = Array.from({ length: Math.ceil(residents.length / AT_ONCE) }, (_, group) => ({ memberId: residents.slice(group * AT_ONCE, (group + 1) * AT_ONCE) }))
  return [...groups, ...known.flatMap(({ day }) => day ? { day } : [])]
}
