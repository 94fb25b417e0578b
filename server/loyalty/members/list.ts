/** Who belongs to a shop, for its merchant to look through and pick from. */
import { sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import type { MerchantCall, Paging } from '../../core/call'
import { members } from '../../identity/accounts/tables'
import { footprints } from '../../sales/footprints/tables'
import { shopMembers } from './tables'

/** Some pages take a whole club at once. */
const MOST = 2000

interface Row { id: number; nickname: string; headimg: string; tel: string; visit_count: number; joined_at: string }

/** The newest first, or who stayed away longest; found by name, or by the phone that they shared. */
export function listMembers(call: MerchantCall<{ keyword?: string; sort?: 'away' | ''; merchant_id?: ShopId | string } & Paging>) {
  const { db } = call.store
  const { id: shopId, joinScans } = call.ownShop
  const { page, limit } = call.part(MOST, MOST)
  const name = sql`coalesce(${shopMembers.name}, ${members.nickname})`
  const phone = sql`coalesce(${shopMembers.phone}, '')`
  const keyword = call.text('keyword').toLowerCase()
  const first = call.text('sort') === 'away' ? sql`coalesce(${shopMembers.lastPurchaseAt}, ${shopMembers.joinedAt})` : sql`${shopMembers.joinedAt} desc`
  const found = sql`from ${shopMembers} join ${members} on ${members.id} = ${shopMembers.memberId}
    where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null
    and (${keyword} = '' or instr(lower(${name}), ${keyword}) or instr(${phone}, ${keyword}))`
  const rows = db.all<Row>(sql`select ${members.id} as id, ${name} as nickname, ${members.avatar} as headimg, ${phone} as tel,
    coalesce((select visits from ${footprints} where ${footprints.memberId} = ${members.id} and ${footprints.shopId} = ${shopId}), 0) as visit_count, ${shopMembers.joinedAt} as joined_at ${found}
    order by ${first}, ${shopMembers.id} desc limit ${limit} offset ${(page - 1) * limit}`)
  const [{ total }] = db.all<{ total: number }>(sql`select count(*) as total ${found}`)
  return { list: rows.map(row => ({ ...row, mid: row.id, member_id: row.id, avatar: row.headimg, member_phone_raw: row.tel })), total, page, scan_count: joinScans }
}
