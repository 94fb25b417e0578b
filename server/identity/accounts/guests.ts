/** What a guest did on a phone goes with the resident who logs in there. */
import { getTableColumns, sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { balanceOf, moveMoney, purseOf } from '../../billing/money/ledger'
import { keepFirst } from '../../catalog/relations'
import type { Store } from '../../core/store'
import { type Conversation, conversations, type Message, messages } from '../../messaging/messages/tables'
import { claimsOf } from '../../promotion/coupons/record'
import { claims, coupons } from '../../promotion/coupons/tables'
import { footprints } from '../../sales/footprints/tables'
import { joinVisits } from '../../sales/purchases/reckon'
import { visits } from '../../sales/purchases/tables'
import type { Member } from './tables'

export function takeAlong(store: Store, guest: Member, member: Member) {
  takeCoupons(store, guest, member)
  joinConversations(store, guest, member)
  for (const table of store.tables) {
    const { memberId } = getTableColumns(table)
    // What he did himself already stays the guest's.
    if (memberId && !apart.includes(table)) store.db.run(sql`update or ignore ${table} set "memberId" = ${member.id} where ${memberId} = ${guest.id}`)
  }
  joinVisits(store, guest.id, member.id)
  keepFirst(store, member.id)
}

/** These go in a way of their own. */
const apart: SQLiteTable[] = [claims, visits, footprints]

/** Nobody gets more by a guest's login than he could have claimed himself. */
function takeCoupons(store: Store, guest: Member, member: Member) {
  const held = store.all(claims, { memberId: guest.id })
  for (const couponId of new Set(held.map(claim => claim.couponId))) {
    const coupon = store.find(coupons, couponId)
    if (!coupon) continue
    const theirs = held.filter(claim => claim.couponId === couponId)
    const tooMany = theirs.filter(({ extra }) => !extra)[Math.max(0, coupon.perMember - claimsOf(store, coupon, member))]
    const taken = theirs.filter(({ id }) => !tooMany || id < tooMany.id)
    store.change(claims, { id: taken.map(({ id }) => id) }, { memberId: member.id })
    // Red packets of one campaign differ: what each held stands in its claim.
    const won = taken.reduce((sum, { terms }) => sum + (terms?.value ?? coupon.value), 0)
    const money = coupon.kind === 5 ? Math.min(won, balanceOf(store, purseOf('member', guest.id))) : 0
    if (!money) continue
    moveMoney(store, { from: purseOf('member', guest.id), to: purseOf('member', member.id), amount: money, reason: 'redpacket', note: coupon.title, referenceId: couponId })
  }
}

/** With a shop that both have written to, there is one conversation. Each side has come so far in it by the number of a message: those that wait for it get new ones. */
function joinConversations(store: Store, guest: Member, member: Member) {
  for (const theirs of store.all(conversations, { memberId: guest.id })) {
    const own = store.first(conversations, { memberId: member.id, shopId: theirs.shopId })
    if (!own) continue
    const waiting = [own, theirs].flatMap(conversation => store.all(messages, { conversationId: conversation.id }).filter(({ id, from }) => id > openedTo(conversation, from)))
    store.remove(messages, { id: waiting.map(({ id }) => id) })
    store.change(messages, { conversationId: theirs.id }, { conversationId: own.id })
    const readTo = store.first(messages, { conversationId: own.id }, '-id')?.id ?? 0
    store.change(conversations, own.id, { memberReadTo: readTo, shopReadTo: readTo, ended: own.ended && theirs.ended })
    for (const { id: _, ...message } of waiting.sort((a, b) => a.at.localeCompare(b.at))) store.add(messages, { ...message, conversationId: own.id })
    store.remove(conversations, theirs.id)
  }
}

/** How far the other side has read, or thrown away unread, what this one wrote. */
const openedTo = ({ memberReadTo, memberDeletedTo = 0, shopReadTo, shopDeletedTo = 0 }: Conversation, from: Message['from']) =>
  from === 'member' ? Math.max(shopReadTo, shopDeletedTo) : Math.max(memberReadTo, memberDeletedTo)
