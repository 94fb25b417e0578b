/** What somebody has bought, in one list however he paid for it. Its sum is what his shops remember as spent. */
import { type Column, type SQL, sql } from 'drizzle-orm'
import type { Fen, MemberId, ShopId } from '../../src/types/numbers'
import { cardMoves, cards } from '../cards/tables'
import { orders } from '../orders/tables'
import { payments, received } from '../payments/tables'

export interface Bought { id: string; type: 'consume' | 'card'; title: string; shopId: ShopId; at: string; amount: Fen }

/** At one shop, or in the whole town. */
export function boughtBy(memberId: MemberId, shopId?: ShopId): SQL {
  const his = (table: { memberId: Column; shopId: Column }) => sql`${table.memberId} = ${memberId}${shopId ? sql` and ${table.shopId} = ${shopId}` : sql``}`
  return sql`
    select 'payment-' || ${payments.id} as id, 'consume' as type, case when ${payments.orderId} is null then '到店消费' else '预订' end as title,
      ${payments.shopId} as shopId, ${payments.paidAt} as at, ${received} as amount
      from ${payments} where ${his(payments)} and ${payments.state} = 'success'
    union all select 'order-' || ${orders.id}, 'consume', '预订', ${orders.shopId}, ${orders.doneAt}, ${orders.total} - coalesce(${orders.discount}, 0)
      from ${orders} where ${his(orders)} and ${orders.state} = 'done' and not exists (select 1 from ${payments} where ${payments.orderId} = ${orders.id})
    union all select 'card-' || ${cardMoves.id}, 'card', ${cards.name} || case when ${cardMoves.uses} < 0 then ' 使用' || -${cardMoves.uses} || '次' else '' end,
      ${cardMoves.shopId}, ${cardMoves.at}, ${cardMoves.worth}
      from ${cardMoves} join ${cards} on ${cards.id} = ${cardMoves.cardId} where ${his(cardMoves)} and ${cardMoves.kind} = 'use'`
}
