/** A member's money at one shop, whatever it was for, in one list. */
import { type SQL, sql } from 'drizzle-orm'
import { fenToYuan } from '../../../src/shared/format'
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { flat } from '../../core/area'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import { timeText } from '../../core/town-time'
import { boughtBy } from '../../sales/purchases/list'
import { cardMoves, cards } from '../cards/tables'

const kinds = ['consume', 'card', 'recharge']
interface Entry { type: 'consume' | 'card' | 'recharge'; title: string; at: string; amount: number }

export function showHistory(call: MerchantCall<{ id: Id; st?: string } & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  const memberId = call.number('id') ?? refuse('缺少会员')
  const entries = entriesOf(shopId, memberId, call.text('st'))
  const { page, limit } = call.part()
  const [{ count, sum }] = store.db.all<{ count: number; sum: number }>(sql`select count(*) as count, coalesce(sum(amount), 0) as sum from (${entries})`)
  const rows = store.db.all<Entry>(sql`select * from (${entries}) order by at desc limit ${limit} offset ${(page - 1) * limit}`)
  return flat({
    data: rows.map(({ type, title, at, amount }) => ({ type, title, createtime: timeText(at), amount: fenToYuan(amount) })),
    summary: { total_count: count, total_amount: fenToYuan(sum) },
  })
}

function entriesOf(shopId: ShopId, memberId: MemberId, kind: string): SQL {
  const all = sql`select type, title, at, amount from (${boughtBy(memberId, shopId)})
    union all select 'recharge', ${cards.name} || case when ${cardMoves.kind} = 'sale' then ' 开卡' else ' 充值' end, ${cardMoves.at}, ${cardMoves.paid}
      from ${cardMoves} join ${cards} on ${cards.id} = ${cardMoves.cardId}
      where ${cardMoves.shopId} = ${shopId} and ${cardMoves.memberId} = ${memberId} and ${cardMoves.kind} in ('sale', 'recharge')`
  return kinds.includes(kind) ? sql`select * from (${all}) where type = ${kind}` : all
}
