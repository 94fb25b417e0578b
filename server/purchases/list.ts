/** What residents have bought, in one list however they paid for it. Its sum is what their shops remember as spent. */
import { type Column, type SQL, sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../src/types/numbers'
import { cardMoves, cards } from '../cards/tables'
import { orders } from '../orders/tables'
import { payments, received } from '../payments/tables'

export interface Bought { id: string; memberId: MemberId; type: 'consume' | 'card'; title: string; shopId: ShopId; at: string; amount: Fen }

interface Buyers { memberId: Column; shopId: Column }

/** What one of them has, at one shop or in the whole town. */
export const boughtBy = (memberId: MemberId, shopId?: ShopId): SQL =>
  bought(row => sql`${row.memberId} = ${memberId}${shopId ? sql` and ${row.shopId} = ${shopId}` : sql``}`)

/** What all of them have at a shop, since then. */
export const boughtAt = (shopId: ShopId, since: string): SQL =>
  bought((row, at) => sql`${row.shopId} = ${shopId} and ${row.memberId} is not null and ${at} >= ${since}`)

/** What an order was for, by name. */
const piecesOf = (id: Column) => sql`(select group_concat(value ->> 'name', '、') from ${orders} as named, json_each(named.lines) where named.id = ${id})`

function bought(which: (row: Buyers, at: Column) => SQL): SQL {
  return sql`
    select 'payment-' || ${payments.id} as id, ${payments.memberId} as memberId, 'consume' as type, coalesce(${piecesOf(payments.orderId)}, '到店消费') as title,
      ${payments.shopId} as shopId, ${payments.paidAt} as at, ${received} as amount
      from ${payments} where ${which(payments, payments.paidAt)} and ${payments.state} = 'success'
    union all select 'order-' || ${orders.id}, ${orders.memberId}, 'consume', coalesce(${piecesOf(orders.id)}, '预订'), ${orders.shopId}, ${orders.doneAt}, ${orders.total} - coalesce(${orders.discount}, 0)
      from ${orders} where ${which(orders, orders.doneAt)} and ${orders.state} = 'done' and not exists (select 1 from ${payments} where ${payments.orderId} = ${orders.id})
    union all select 'card-' || ${cardMoves.id}, ${cardMoves.memberId}, 'card', ${cards.name} || case when ${cardMoves.uses} < 0 then ' 使用' || -${cardMoves.uses} || '次' else '' end,
      ${cardMoves.shopId}, ${cardMoves.at}, ${cardMoves.worth}
      from ${cardMoves} join ${cards} on ${cards.id} = ${cardMoves.cardId} where ${which(cardMoves, cardMoves.at)} and ${cardMoves.kind} = 'use'`
}
