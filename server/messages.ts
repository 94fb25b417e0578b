/** What residents and shops write to each other. Each side counts what it hasn't read, and deletes for itself alone. */
import { area, del, get, post } from './area'
import { refuse, type Backend, type Call } from './call'
import { couponRecord, isClaimable } from './records'
import type { Store } from './store'
import type { Conversation, Message } from './town'

type Side = Message['from']

export const messages = area({
  csMemberCreate: post(openConversation),
  csMemberSessions: get(call => listConversations(call, 'member')),
  csMemberMessages: get(call => showConversation(call, 'member')),
  csMemberRead: post(call => markRead(call, 'member', call.pathId())),
  csMemberSend: post(call => write(call, 'member')),
  memberCsDelete: del('/:id', call => deleteConversation(call, 'member')),
  csMerchantSessions: get(call => listConversations(call, 'shop')),
  csMerchantMessages: get(call => showConversation(call, 'shop')),
}, {
  'GET /api/merchant-cs/sessions': call => listConversations(call, 'shop'),
  'GET /api/merchant-cs/unread-count': call => ({ count: unreadMessages(call.store, 'shop', call.ownShop.id) }),
  'GET /api/merchant-cs/sessions/:id/messages': call => showConversation(call, 'shop'),
  'POST /api/merchant-cs/read': call => markRead(call, 'shop', call.number('session_id')),
  'POST /api/merchant-cs/send': call => write(call, 'shop'),
  'POST /api/merchant-cs/send-coupon': offerCoupon,
  'DELETE /api/merchant-cs/sessions/:id': call => deleteConversation(call, 'shop'),
})

const conversationsOf = (store: Store, side: Side, id: number) =>
  store.town.conversations.filter(({ memberId, shopId }) => (side === 'member' ? memberId : shopId) === id)

const ownConversations = (call: Call, side: Side) =>
  conversationsOf(call.store, side, side === 'member' ? call.member.id : call.ownShop.id)

const ownConversation = (call: Call, side: Side, id: number | undefined) =>
  ownConversations(call, side).find(conversation => conversation.id === id) ?? refuse('会话不存在')

/** What this side still has of a conversation, oldest first. */
const messagesOf = (store: Store, conversation: Conversation, side: Side) => store.town.messages
  .filter(({ id, conversationId }) => conversationId === conversation.id && id > (conversation[side].deletedTo ?? 0))

const unreadOf = (store: Store, conversation: Conversation, side: Side) =>
  messagesOf(store, conversation, side).filter(({ id, from }) => from !== side && id > conversation[side].readTo).length

/** How many messages wait for a member or a shop. */
export const unreadMessages = (store: Store, side: Side, id: number) =>
  conversationsOf(store, side, id).reduce((sum, conversation) => sum + unreadOf(store, conversation, side), 0)

/** A member and a shop have one conversation for good; turning to the shop again resumes one that it has ended. */
function openConversation(call: Call) {
  const { store, member } = call
  const shop = store.find('shops', call.number('business_id')) ?? refuse('商家不存在')
  const conversation = conversationsOf(store, 'member', member.id).find(({ shopId }) => shopId === shop.id) ?? store.add('conversations', {
    memberId: member.id, shopId: shop.id, member: { readTo: 0 }, shop: { readTo: 0 }, createdAt: new Date().toISOString(),
  })
  conversation.ended = false
  return { session_id: conversation.id }
}

/** The latest first. What was deleted comes back with the next message. */
function listConversations(call: Call, side: Side) {
  const { store } = call
  const list = ownConversations(call, side).flatMap(conversation => {
    const last = messagesOf(store, conversation, side).at(-1)
    if (!last && conversation[side].deletedTo !== undefined) return []
    const member = store.find('members', conversation.memberId)
    return [{
      id: conversation.id,
      member_id: conversation.memberId,
      nickname: member?.nickname ?? '',
      avatar: member?.avatar ?? '',
      business_id: conversation.shopId,
      business_name: store.find('shops', conversation.shopId)?.name ?? '',
      last_message: last?.text ?? '',
      last_message_at: last?.at ?? '',
      created_at: conversation.createdAt,
      unread_count: unreadOf(store, conversation, side),
    }]
  })
  const timeOf = (row: typeof list[number]) => row.last_message_at || row.created_at
  return { list: list.sort((a, b) => timeOf(b).localeCompare(timeOf(a))) }
}

function showConversation(call: Call, side: Side) {
  const conversation = ownConversation(call, side, call.pathId())
  return {
    list: messagesOf(call.store, conversation, side).map(message => messageRecord(call.store, conversation, message)),
    session_status: conversation.ended ? 0 : 1,
    member_id: conversation.memberId,
  }
}

function messageRecord(store: Store, conversation: Conversation, { id, from, text, couponId, at }: Message) {
  const member = store.find('members', conversation.memberId)
  const coupon = store.find('coupons', couponId)
  return {
    id,
    session_id: conversation.id,
    sender_type: from === 'member' ? 1 : 2,
    member_nickname: member?.nickname ?? '',
    content: text,
    msg_type: coupon ? 'ad' : 'text',
    extra_data: coupon && couponRecord(store, coupon, member, member?.lastPlace),
    created_at: at,
  }
}

const lastId = (store: Store) => store.town.messages.at(-1)?.id ?? 0

function markRead(call: Call, side: Side, id: number | undefined) {
  ownConversation(call, side, id)[side].readTo = lastId(call.store)
}

function deleteConversation(call: Call, side: Side) {
  ownConversation(call, side, call.pathId())[side].deletedTo = lastId(call.store)
}

function write(call: Call, side: Side) {
  const conversation = ownConversation(call, side, call.number('session_id'))
  const { message } = say(call.backend, conversation, side, call.text('content') || refuse('请输入内容'))
  return { message_id: message.id }
}

/** The member finds the coupon as a card in the conversation, and claims it there. */
function offerCoupon(call: Call) {
  const conversation = ownConversation(call, 'shop', call.number('session_id'))
  if (call.number('member_id') !== conversation.memberId) refuse('会员与会话不符')
  const coupon = call.store.find('coupons', call.number('coupon_id'))
  if (coupon?.shopId !== conversation.shopId) refuse('优惠券不存在')
  if (!isClaimable(coupon)) refuse('优惠券已失效或已领完')
  const { message } = say(call.backend, conversation, 'shop', `🎁 已为您发放优惠券「${coupon.title}」`, coupon.id)
  return { message_id: message.id }
}

/** Adds a message and tells the other side; gives how many phones heard it. */
function say({ store, sockets }: Backend, conversation: Conversation, from: Side, text: string, couponId?: number) {
  if (conversation.ended) refuse('会话已结束')
  const message = store.add('messages', { conversationId: conversation.id, from, text, couponId, at: new Date().toISOString() })
  // Who answers has read what came before.
  conversation[from].readTo = message.id
  const record = messageRecord(store, conversation, message)
  const phones = from === 'member'
    ? sockets.toShop(conversation.shopId, 'cs_message', record)
    : sockets.toMember(conversation.memberId, 'cs_message', record)
  return { message, phones }
}

/** Stands in for a shop: answers whoever wrote to it last. */
export function answerLast(backend: Backend, shopId: number, text: string) {
  const { store } = backend
  const asked = store.town.messages.findLast(({ from, conversationId }) =>
    from === 'member' && store.find('conversations', conversationId)?.shopId === shopId)
  const conversation = store.find('conversations', asked?.conversationId)
  return conversation && { member: store.find('members', conversation.memberId), ...say(backend, conversation, 'shop', text) }
}
