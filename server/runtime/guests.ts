/** What a guest did on a phone goes with the resident who logs in there. */
import { getTableColumns, sql } from 'drizzle-orm'
import type { Store } from '../core/store'
import type { Member } from '../identity/accounts/tables'
import { guestParts } from './folders'

const apart = guestParts.flatMap(({ apart = [] }) => apart)

export function takeAlong(store: Store, guest: Member, member: Member) {
  for (const table of store.tables) {
    const { memberId } = getTableColumns(table)
    // What the resident did too stays the guest's.
    if (memberId && !apart.includes(table)) store.db.run(sql`update or ignore ${table} set "memberId" = ${member.id} where ${memberId} = ${guest.id}`)
  }
  for (const { default: take } of guestParts) take(store, guest, member)
}
