/** The records of which purchases follow, put together by customers. */
import { type Column, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { dayAfter, dayOfRow, startOf } from '../../core/town-time'
import { cardMoves, cards } from '../../loyalty/cards/tables'
import { type Order, orders } from '../orders/tables'
import { receivedOf } from '../payments/settle'
import { payments } from '../payments/tables'
import { writeOffs } from '../write-offs/tables'
import type { Paid } from './bought'

export interface Customer {
  /** Unknown for who booked without a login, or paid cash. */
  memberId?: MemberId
  /** Those that were written off. */
  orders: Order[]
  paid: Paid[]
  /** When they took something for a coupon. */
  claimed: string[]
}

/** Some residents, with all that they ever got at a shop; or those whom nobody knows, with one day's. */
export type Customers = { memberId: MemberId | MemberId[] } | { memberId?: undefined; day: string }

export function customersAt(store: Store, shopId: ShopId, who: Customers): Customer[] {
  const whose = { shopId, memberId: who.memberId ?? null }
  const then = (time: Column) => 'day' in who ? sql`${time} >= ${startOf(who.day)} and ${time} < ${startOf(dayAfter(who.day, 1))}` : undefined
  const customers = new Map<MemberId | undefined, Customer>()
  const customer = ({ memberId }: { memberId?: MemberId }): Customer => {
    const known = customers.get(memberId) ?? { memberId, orders: [], paid: [], claimed: [] }
    customers.set(memberId, known)
    return known
  }
  for (const order of store.all(orders, [{ ...whose, state: 'done' }, then(orders.doneAt)])) customer(order).orders.push(order)
  for (const payment of store.all(payments, [{ ...whose, state: 'success' }, then(payments.paidAt)])) {
    const { id, paidAt, paidFor } = payment
    customer(payment).paid.push({ id: `payment-${id}`, at: paidAt!, title: '到店消费', worth: receivedOf(payment), paidFor })
  }
  for (const use of store.all(cardMoves, [{ ...whose, kind: 'use' }, then(cardMoves.at)])) {
    const { id, cardId, at, uses, worth, paidFor } = use
    const { name, productId } = store.find(cards, cardId)!
    customer(use).paid.push({ id: `card-${id}`, at, title: uses ? `${name} 使用${-uses}次` : name, worth, paidFor, productId })
  }
  // Who takes something for a coupon is there, whatever they pay.
  for (const taken of store.all(writeOffs, [whose, sql`${writeOffs.claimId} is not null`, then(writeOffs.at)])) customer(taken).claimed.push(taken.at)
  return [...customers.values()]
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
