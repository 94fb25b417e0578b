/** What residents and shops write to each other. Each side counts what it hasn't read, and deletes for itself alone. */
import { eq, gt, sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { area, del, get, post } from '../../core/area'
import { type Backend, type Call, type MerchantCall, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { giveCoupon } from '../../promotion/coupons'
import { couponRecord, hasClaimed, isClaimable } from '../../promotion/coupons/record'
import { coupons } from '../../promotion/coupons/tables'
import { type Conversation, conversations, type Message, messages } from './tables'

type Side = Message['from']

const GUESTS_AN_HOUR = 1000
/** From one side of a conversation: nobody can read more. */
const MESSAGES_AN_HOUR = 100

declare module '../../core/calls' { interface Areas { message: typeof messageAnswers } }
export const messageAnswers = area({
  csMemberCreate: post(openConversation),
  csMemberSessions: get((call: Call<Paging>) => listConversations(call, 'member')),
  csMemberMessages: get((call: Call) => showConversation(call, 'member')),
  csMemberRead: post((call: Call) => markRead(call, 'member', call.pathId())),
  csMemberSend: post((call: Call<{ session_id?: Id; content: string }>) => write(call, 'member')),
  memberCsDelete: del('/:id', (call: Call) => deleteConversation(call, 'member')),
  csMerchantSessions: get((call: MerchantCall<Paging>) => listConversations(call, 'shop')),
  csMerchantMessages: get((call: MerchantCall) => showConversation(call, 'shop')),
  merchantCsSessions: [
    get((call: MerchantCall<Paging>) => listConversations(call, 'shop')),
    get('/:id/messages', (call: MerchantCall) => showConversation(call, 'shop')),
    del('/:id', (call: MerchantCall) => deleteConversation(call, 'shop')),
  ],
  merchantCsUnread: get((call: MerchantCall) => ({ count: unreadMessages(call.store, 'shop', call.ownShop.id) })),
  merchantCsRead: post((call: MerchantCall<{ session_id?: Id }>) => markRead(call, 'shop', call.number('session_id'))),
  merchantCsSend: post((call: MerchantCall<{ session_id?: Id; content: string }>) => write(call, 'shop')),
  merchantCsSendCoupon: post(handCoupon),
})

const conversationsOf = (store: Store, side: Side, id: number) =>
  store.all(conversations, side === 'member' ? { memberId: id } : { shopId: id })

const ownerId = (call: Call, side: Side) => side === 'member' ? call.member.id : call.ownShop.id

function ownConversation(call: Call, side: Side, id: number | undefined): Conversation {
  const conversation = call.store.find(conversations, id)
  const owner = side === 'member' ? conversation?.memberId : conversation?.shopId
  return conversation && owner === ownerId(call, side) ? conversation : refuse('会话不存在')
}

const deletedTo = (conversation: Conversation, side: Side) => side === 'member' ? conversation.memberDeletedTo : conversation.shopDeletedTo

/** What this side still has of a conversation. */
const keptBy = (conversation: Conversation, side: Side) => [{ conversationId: conversation.id }, gt(messages.id, deletedTo(conversation, side) ?? 0)]

/** One side's conversations with the last message that it still has of each, and how many it hasn't read. */
function standings(store: Store, side: Side, id: number) {
  const [owner, read, deleted] = side === 'member'
    ? [conversations.memberId, conversations.memberReadTo, conversations.memberDeletedTo]
    : [conversations.shopId, conversations.shopReadTo, conversations.shopDeletedTo]
  const isKept = sql`${messages.id} > coalesce(${deleted}, 0)`
  return store.db.select({
    id: conversations.id,
    lastId: sql<number | null>`max(case when ${isKept} then ${messages.id} end)`,
    unread: sql<number>`count(case when ${isKept} and ${messages.id} > ${read} and ${messages.from} <> ${side} then 1 end)`,
  }).from(conversations).leftJoin(messages, eq(messages.conversationId, conversations.id)).where(eq(owner, id)).groupBy(conversations.id).all()
}

/** How many messages wait for a member or a shop. */
export const unreadMessages = (store: Store, side: Side, id: number) => standings(store, side, id).reduce((sum, { unread }) => sum + unread, 0)

/** A member and a shop have one conversation for good; turning to the shop again resumes one that it has ended. */
function openConversation(call: Call<{ business_id: ShopId | string }>) {
  const { store, member } = call
  const shop = store.find(shops, call.number('business_id')) ?? refuse('商家不存在')
  const pair = { memberId: member.id, shopId: shop.id }
  const conversation = store.first(conversations, pair) ?? store.add(conversations, pair)
  store.change(conversations, conversation.id, { ended: false })
  return { session_id: conversation.id }
}

/** The latest first. One in which nothing stands, or nothing any more, comes with its next message. */
function listConversations(call: Call<Paging>, side: Side) {
  const { store } = call
  const page = call.whole(standings(store, side, ownerId(call, side)).filter(({ lastId }) => lastId).sort((one, other) => other.lastId! - one.lastId!))
  return { ...page, list: page.list.map(({ id, lastId, unread }) => conversationRecord(store, store.find(conversations, id)!, store.find(messages, lastId!)!, unread)) }
}

function conversationRecord(store: Store, { id, memberId, shopId, createdAt }: Conversation, last: Message, unread_count: number) {
  const member = store.find(members, memberId)
  return {
    id,
    member_id: memberId,
    nickname: member?.nickname ?? '',
    avatar: member?.avatar ?? '',
    business_id: shopId,
    business_name: store.find(shops, shopId)?.name ?? '',
    last_message: last.text,
    last_message_at: last.at,
    created_at: createdAt,
    unread_count,
  }
}

function showConversation(call: Call, side: Side) {
  const conversation = ownConversation(call, side, call.pathId())
  const member = call.store.find(members, conversation.memberId)
  return {
    list: call.store.all(messages, keptBy(conversation, side)).map(message => messageRecord(call.store, conversation, message, side, member)),
    session_status: conversation.ended ? 0 : 1,
    member_id: conversation.memberId,
  }
}

/** How far away the shop is, only the member reads: a shop would know from it where they are. */
function messageRecord(store: Store, conversation: Conversation, { id, from, text, couponId, at }: Message, reader: Side, member = store.find(members, conversation.memberId)) {
  const coupon = store.find(coupons, couponId)
  return {
    id,
    session_id: conversation.id,
    sender_type: from === 'member' ? 1 : 2,
    member_nickname: member?.nickname ?? '',
    content: text,
    msg_type: coupon ? 'ad' : 'text',
    extra_data: coupon && couponRecord(store, coupon, member, reader === 'member' ? member?.lastPlace : undefined),
    created_at: at,
  }
}

const lastId = (store: Store, conversation: Conversation) => store.first(messages, { conversationId: conversation.id }, '-id')?.id ?? 0

function noteReadTo(store: Store, { id }: Conversation, side: Side, messageId: number) {
  store.change(conversations, id, side === 'member' ? { memberReadTo: messageId } : { shopReadTo: messageId })
}

function markRead(call: Call, side: Side, id: number | undefined) {
  const conversation = ownConversation(call, side, id)
  noteReadTo(call.store, conversation, side, lastId(call.store, conversation))
}

function deleteConversation(call: Call, side: Side) {
  const conversation = ownConversation(call, side, call.pathId())
  const last = lastId(call.store, conversation)
  call.store.change(conversations, conversation.id, side === 'member' ? { memberDeletedTo: last } : { shopDeletedTo: last })
}

function write(call: Call<{ session_id?: Id; content: string }>, side: Side) {
  const conversation = ownConversation(call, side, call.number('session_id'))
  call.limitStrangers('messages', GUESTS_AN_HOUR)
  call.backend.limits.count(`messages of the ${side} in ${conversation.id}`, MESSAGES_AN_HOUR)
  const { message } = say(call.backend, conversation, side, call.text('content') || refuse('请输入内容'))
  return { message_id: message.id }
}

/** The coupon is the member's at once; the message tells them so. */
function handCoupon(call: MerchantCall<{ session_id?: Id; member_id?: MemberId | string; coupon_id: Id }>) {
  const { store } = call
  const conversation = ownConversation(call, 'shop', call.number('session_id'))
  if (call.number('member_id') !== conversation.memberId) refuse('会员与会话不符')
  const coupon = store.first(coupons, { id: call.number('coupon_id'), shopId: conversation.shopId }) ?? refuse('优惠券不存在')
  if (coupon.kind === 5 || !isClaimable(store, coupon)) refuse('优惠券已失效或已领完')
  if (hasClaimed(store, coupon, store.find(members, conversation.memberId))) refuse('该会员已领取过这张优惠券')
  const { message } = say(call.backend, conversation, 'shop', `🎁 已为您发放优惠券「${coupon.title}」`)
  giveCoupon(store, coupon, conversation.memberId)
  return { message_id: message.id }
}

/** Adds a message and tells the other side; gives how many phones hear it. */
function say({ store, sockets }: Backend, conversation: Conversation, from: Side, text: string, couponId?: number) {
  if (conversation.ended) refuse('会话已结束')
  const message = store.add(messages, { conversationId: conversation.id, from, text, couponId })
  // Who answers has read what came before.
  noteReadTo(store, conversation, from, message.id)
  const reader = from === 'member' ? 'shop' : 'member'
  const record = messageRecord(store, conversation, message, reader)
  const phones = reader === 'shop'
    ? sockets.toShop(conversation.shopId, 'cs_message', record)
    : sockets.toMember(conversation.memberId, 'cs_message', record)
  return { message, phones }
}

/** Stands in for a shop: answers whoever wrote to it last. */
export function answerLast(backend: Backend, shopId: ShopId, text: string) {
  const { store } = backend
  const ids = conversationsOf(store, 'shop', shopId).map(({ id }) => id)
  const asked = store.first(messages, { from: 'member', conversationId: ids }, '-id')
  const conversation = store.find(conversations, asked?.conversationId)
  return conversation && { member: store.find(members, conversation.memberId), ...say(backend, conversation, 'shop', text) }
}
