import type { CsMessage, CsSession, MemberNotice } from '@/types/message'
import { readOffer } from './coupon'
import { extraOf, flagOf, idOf, numberOf, type Raw, textOf, words } from './fields'

export function readSession(raw: Raw): CsSession {
  return {
    id: idOf(raw, 'id') ?? 0,
    business_id: idOf(raw, 'business_id'),
    business_name: textOf(raw, 'business_name') || '商户',
    last_message: words(raw.last_message) || '暂无消息',
    last_message_at: textOf(raw, 'last_message_at', 'created_at'),
    unread_count: numberOf(raw, 'unread_count'),
  }
}

export function readMessage(raw: Raw): CsMessage {
  return {
    id: idOf(raw, 'id') ?? 0,
    by_member: numberOf(raw, 'sender_type') === 1,
    content: words(raw.content),
    created_at: textOf(raw, 'created_at'),
    offer: raw.msg_type === 'ad' ? readOffer(extraOf(raw)) : undefined,
  }
}

export function readNotice(raw: Raw): MemberNotice {
  return {
    id: idOf(raw, 'id') ?? 0,
    title: textOf(raw, 'title'),
    content: textOf(raw, 'content'),
    business_name: textOf(raw, 'business_name'),
    is_read: flagOf(raw, 'is_read'),
    created_at: textOf(raw, 'created_at'),
    offer: raw.msg_type === 'ad_push' ? readOffer(extraOf(raw)) : undefined,
  }
}
