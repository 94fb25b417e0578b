/** A member's money at one shop, whatever it was for, in one list. */
import { type SQL, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../src/types/numbers'
import { flat } from '../area'
import { type Call, refuse } from '../call'
import { cardMoves, cards } from '../cards/tables'
import { choiceOf } from '../choices'
import { inYuan } from '../money/amounts'
import { payments, received } from '../payments/tables'
import { timeText } from '../town-time'

interface Entry { type: 'consume' | 'card' | 'recharge'; title: string; at: string; amount: number }

export function showHistory(call: Call) {
  const { store, ownShop: { id: shopId } } = call
  const memberId = call.number('id') ?? refuse('缺少会员')
  const entries = entriesOf(shopId, memberId, call.text('st'))
  const { page, limit } = call.part()
  const [{ count, sum }] = store.db.all<{ count: number; sum: number }>(sql`select count(*) as count, coalesce(sum(amount), 0) as sum from (${entries})`)
  const rows = store.db.all<Entry>(sql`select * from (${entries}) order by at desc limit ${limit} offset ${(page - 1) * limit}`)
  return flat({
    data: rows.map(({ type, title, at, amount }) => ({ type, title, createtime: timeText(at), amount: inYuan(amount).toFixed(2) })),
    summary: { total_count: count, total_amount: inYuan(sum).toFixed(2) },
  })
}

function entriesOf(shopId: ShopId, memberId: MemberId, kind: string): SQL {
  const cardEntries = (type: 'card' | 'recharge', moves: SQL, title: SQL, amount: SQL) => sql`
    select ${type} as type, ${title} as title, ${cardMoves.at} as at, ${amount} as amount from ${cardMoves} join ${cards} on ${cards.id} = ${cardMoves.cardId}
    where ${cardMoves.shopId} = ${shopId} and ${cardMoves.memberId} = ${memberId} and ${moves}`
  const parts: Record<string, SQL> = {
    consume: sql`select 'consume' as type, '到店消费' as title, ${payments.paidAt} as at, ${received} as amount
      from ${payments} where ${payments.shopId} = ${shopId} and ${payments.memberId} = ${memberId} and ${payments.state} = 'success'`,
    card: cardEntries(
      'card', sql`${cardMoves.kind} = 'use'`,
      sql`${cards.name} || case when ${cardMoves.uses} < 0 then ' 使用' || -${cardMoves.uses} || '次' else '' end`, sql`-${cardMoves.amount}`,
    ),
    recharge: cardEntries(
      'recharge',
      sql`${cardMoves.kind} in ('sale', 'recharge')`,
      sql`${cards.name} || case when ${cardMoves.kind} = 'sale' then ' 开卡' else ' 充值' end`,
      sql`${cardMoves.paid}`,
    ),
  }
  return choiceOf(parts, kind) ?? sql.join(Object.values(parts), sql` union all `)
}
