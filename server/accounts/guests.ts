/** What a guest did on a phone goes with the resident who logs in there. */
import { getTableColumns, sql } from 'drizzle-orm'
import { hasClaimed } from '../coupons/record'
import { claims, coupons } from '../coupons/tables'
import { conversations, messages } from '../messages/tables'
import { balanceOf, moveMoney, purseOf } from '../money/ledger'
import type { Store } from '../store'
import type { Member } from './tables'

export function takeAlong(store: Store, guest: Member, member: Member) {
  takeCoupons(store, guest, member)
  joinConversations(store, guest, member)
  for (const table of store.tables) {
    const { memberId } = getTableColumns(table)
    // What he did himself already stays the guest's.
    if (memberId && table !== claims) store.db.run(sql`update or ignore ${table} set "memberId" = ${member.id} where ${memberId} = ${guest.id}`)
  }
}

/** Nobody gets by a guest's login what he has had himself. */
function takeCoupons(store: Store, guest: Member, member: Member) {
  const held = store.all(claims, { memberId: guest.id })
  for (const couponId of new Set(held.map(claim => claim.couponId))) {
    const coupon = store.find(coupons, couponId)
    if (!coupon || hasClaimed(store, coupon, member)) continue
    store.change(claims, { memberId: guest.id, couponId }, { memberId: member.id })
    // Red packets of one campaign differ: what each held stands in its claim.
    const won = held.filter(claim => claim.couponId === couponId).reduce((sum, { terms }) => sum + (terms?.value ?? coupon.value), 0)
    const money = coupon.kind === 5 ? Math.min(won, balanceOf(store, purseOf('member', guest.id))) : 0
    if (!money) continue
    moveMoney(store, { from: purseOf('member', guest.id), to: purseOf('member', member.id), amount: money, reason: 'redpacket', note: coupon.title, referenceId: couponId })
  }
}

/** With a shop that both have written to, there is one conversation. */
function joinConversations(store: Store, guest: Member, member: Member) {
  for (const { id, shopId } of store.all(conversations, { memberId: guest.id })) {
    const own = store.first(conversations, { memberId: member.id, shopId })
    if (!own) continue
    store.change(messages, { conversationId: id }, { conversationId: own.id })
    store.remove(conversations, id)
  }
}
