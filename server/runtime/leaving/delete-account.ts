/**
 * A resident's account is deleted: nothing in the town tells of the person any more. What others' books need stands on under an account
 * that has no name and that nobody can open. Whatever isn't named here and belongs to a resident goes, so a new table needs no line.
 */
import { basename } from 'node:path'
import { type Column, getTableColumns, isNotNull, not, or, sql } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { MemberId } from '../../../src/types/numbers'
import { reports } from '../../back-office/reports/tables'
import { aiUses } from '../../billing/ai-usage/tables'
import { balanceOf, moveMoney, operator, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import { countFans } from '../../catalog/relations'
import { relations } from '../../catalog/relations/tables'
import type { Backend } from '../../core/call'
import type { Store, Where } from '../../core/store'
import { answers } from '../../core/store/tables'
import { NOBODY } from '../../identity/accounts/deleted'
import { employees, type Member, members, merchants, partners, staff } from '../../identity/accounts/tables'
import { smsCodes } from '../../identity/phone-binding/tables'
import { cardMoves, cardOrders, cards } from '../../loyalty/cards/tables'
import { promotions } from '../../loyalty/invites/tables'
import { countComments } from '../../messaging/community/comments'
import { countLikes } from '../../messaging/community/likes'
import { comments, likes, posts, services } from '../../messaging/community/tables'
import { conversations, messages } from '../../messaging/messages/tables'
import { tellShop } from '../../messaging/operator-notices/changes'
import { reviews } from '../../messaging/reviews/tables'
import { documents, entryApplications, paymentApplications, signatures } from '../../onboarding/applications/tables'
import { partnerApplications } from '../../onboarding/partners/tables'
import { claims } from '../../promotion/coupons/tables'
import { packets } from '../../promotion/redpackets/tables'
import { footprints } from '../../sales/footprints/tables'
import { linesText, serviceText, whenText } from '../../sales/orders/in-words'
import { type Order, orders } from '../../sales/orders/tables'
import { payments } from '../../sales/payments/tables'
import { visits } from '../../sales/purchases/tables'
import { writeOffs } from '../../sales/write-offs/tables'
import { removeFiles } from '../../tools/uploads/removal'
import { uploads } from '../../tools/uploads/tables'
import { ordersOf } from './held'

/** What stays, with the fields that would still tell of the person. */
const kept = new Map<SQLiteTable, object>([
  ...[orders, payments, visits, footprints, writeOffs, packets, promotions, cardOrders].map(table => [table, {}] as const),
  [cards, { disabled: true }], [cardMoves, { remark: '' }], [claims, {}],
  // The shop keeps its stars; what was written and shown goes.
  [reviews, { anonymous: true, content: '', pictures: [], replies: [] }],
  // Other logins of the same person, and what they signed for a shop or as a partner.
  ...[merchants, staff, partners, employees, entryApplications, paymentApplications, signatures].map(table => [table, { memberId: null }] as const),
  [partnerApplications, {}],
])

export function deleteAccount(backend: Backend, member: Member) {
  const { store } = backend
  // What is deleted is overwritten in the file, too.
  store.db.run(sql`pragma secure_delete = on`)
  // They may have come by another account first, which led here since.
  for (const former of store.all(members, { joinedId: member.id })) forget(backend, former)
  forget(backend, member)
  store.afterwards(() => store.db.run(sql`pragma secure_delete = off`))
}

function forget(backend: Backend, member: Member) {
  const { store } = backend
  const { id: memberId, nickname, phone, avatar, previousMemberId } = member
  const left = balanceOf(store, walletOf('member', memberId))
  if (left) moveMoney(store, { from: walletOf('member', memberId), to: operator, amount: left, reason: 'account-deleted', note: '账号注销时剩下的零钱' })
  // The shop had a word for its gift.
  store.change(moves, [or(sql`${moves.purse} = 'member' and ${moves.ownerId} = ${memberId}`, sql`${moves.otherPurse} = 'member' and ${moves.otherOwnerId} = ${memberId}`)!, { reason: 'redpacket' }], { note: '红包' })
  const theirs = ordersOf(store, memberId)
  for (const order of store.all(orders, [theirs, { state: 'booked' }])) callOff(store, order)
  store.change(orders, theirs, { phone: null, address: null, remark: '' })
  store.change(claims, { memberId, usedAt: null }, { validUntil: new Date().toISOString() })
  forgetWritten(store, memberId)
  forgetRefused(backend, member)

  for (const table of store.tables) {
    const { memberId: whose } = getTableColumns(table)
    const own = { memberId } as Where<SQLiteTable>
    if (whose && kept.has(table)) store.change(table, own, kept.get(table)!)
    else if (whose) store.remove(table, own)
  }

  // Known by their number alone, or as whoever a call came from.
  if (phone) {
    store.remove(smsCodes, { phone })
    store.change(reports, { customerPhone: phone }, { customerPhone: '', customerName: '', content: '' })
  }
  store.remove(answers, { caller: `member ${memberId}` })
  for (const text of [phone, avatar, nickname]) if (text && text.length > 1) {
    const inJson = JSON.stringify(text).slice(1, -1)
    store.db.run(sql`update ${answers} set reply = replace(reply, ${inJson}, '') where instr(reply, ${inJson})`)
    store.db.run(sql`update ${aiUses} set summary = replace(summary, ${text}, '顾客') where instr(summary, ${text})`)
  }
  backend.conversations.forget(memberId)
  // The guest that they were on their phone.
  store.change(members, [{ id: previousMemberId }, isNotNull(members.guestDevice)], { lastPlace: null })
  store.change(members, memberId, {
    nickname: NOBODY, avatar: '', phone: null, phoneAt: null, openid: null, guestDevice: null, lastPlace: null, previousMemberId: null, passwordChange: { at: Date.now() / 1000 },
  })
  removePictures(backend, memberId)
}

/** Its shop may be cooking, or on the way: it hears which order it was, and nothing of whose. */
function callOff(store: Store, order: Order) {
  store.change(orders, order.id, { state: 'cancelled' })
  const what = [whenText(order), linesText(order), serviceText(store, order)].filter(Boolean).join('\n')
  tellShop(store, order.shopId, '订单取消了，请不要再准备', `订单${order.number}的顾客注销了账号：\n${what}`)
}

/** What hangs on their posts, services and conversations, and what others count. */
function forgetWritten(store: Store, memberId: MemberId) {
  const own = (table: typeof posts | typeof services | typeof conversations) => store.all(table as typeof posts, { memberId }).map(({ id }) => id)
  const [postIds, serviceIds, conversationIds] = [own(posts), own(services), own(conversations)]
  const liked = store.all(likes, { memberId })
  const commented = store.all(comments, { memberId })
  const followed = store.all(relations, { memberId })
  store.remove(messages, { conversationId: conversationIds })
  // Nobody has seen their stars.
  store.remove(reviews, { memberId, published: false })
  store.remove(comments, { postId: postIds })
  store.remove(likes, { kind: 'post', likedId: postIds })
  store.remove(likes, { kind: 'service', likedId: serviceIds })
  for (const table of [likes, comments, relations]) store.remove(table as typeof likes, { memberId })
  for (const { kind, likedId } of liked) countLikes(store, kind, likedId)
  for (const postId of new Set(commented.map(comment => comment.postId))) countComments(store, postId)
  for (const shopId of new Set(followed.map(relation => relation.shopId))) countFans(store, shopId)
}

/** Applications that came to nothing, with their papers: what became a shop or a partner has its contract. */
function forgetRefused(backend: Backend, { id: memberId, phone }: Member) {
  const { store } = backend
  const theirs = (table: typeof entryApplications | typeof paymentApplications) => phone ? or(sql`${table.memberId} = ${memberId}`, sql`${table.contactPhone} = ${phone}`)! : sql`${table.memberId} = ${memberId}`
  store.remove(entryApplications, [theirs(entryApplications), { standing: ['pending', 'rejected'] }])
  const isShop = (column: Column) => sql`${column} in (select ${entryApplications.shopId} from ${entryApplications} where standing = 'approved')`
  store.remove(paymentApplications, [theirs(paymentApplications), not(isShop(paymentApplications.shopId))])
  store.remove(partnerApplications, { memberId, standing: ['pending', 'rejected'] })
  store.remove(signatures, [{ memberId }, sql`${signatures.shopId} is not null`, not(isShop(signatures.shopId))])
  const photos = store.all(documents, [{ ownerKind: 'member', ownerId: memberId }, sql`(${documents.shopId} is null or not ${isShop(documents.shopId)})`])
  store.remove(documents, { id: photos.map(({ id }) => id) })
  removeFiles(backend, 'documents', photos.map(({ name }) => name))
}

const PICTURES = '/media/uploads/'

/** Their pictures, but for those that a shop shows: who applied for it sent its logo. */
function removePictures(backend: Backend, ownerId: MemberId) {
  const { store } = backend
  const paths = new Set(store.all(uploads, { ownerKind: 'member', ownerId }).map(({ path }) => path))
  store.remove(uploads, { ownerKind: 'member', ownerId })
  if (!paths.size) return
  for (const table of store.tables.filter(table => table !== uploads && table !== answers)) {
    const texts = Object.values(getTableColumns(table)).filter(column => column.getSQLType() === 'text')
    if (!texts.length) continue
    const named = store.db.all<{ text: string }>(sql`select ${sql.join(texts.map(column => sql`coalesce(${column}, '')`), sql` || ' ' || `)} as text from ${table}
      where ${sql.join(texts.map(column => sql`instr(${column}, ${PICTURES})`), sql` or `)}`)
    for (const { text } of named) for (const path of paths) if (text.includes(path)) paths.delete(path)
  }
  removeFiles(backend, 'uploads', [...paths].map(path => basename(path)))
}
