import type { RowOf } from '@/types/call'
import type { CsMessage, CsSession, MemberNotice } from '@/types/message'
import { readOffer } from '../../shared/records/coupon'
import { extraOf, flagOf, idOf, numberOf, type RawOf, textOf, words } from '../../shared/records/fields'

export function readSession(raw: RawOf<RowOf<'GET /api/member-cs/sessions'>>): CsSession {
  return {
    id: idOf(raw, 'id') ?? 0,
    member_id: idOf(raw, 'member_id'),
    nickname: textOf(raw, 'nickname') || '会员',
    avatar: textOf(raw, 'avatar'),
    business_id: idOf(raw, 'business_id'),
    business_name: textOf(raw, 'business_name') || '商户',
    last_message: words(raw.last_message) || '暂无消息',
    last_message_at: textOf(raw, 'last_message_at', 'created_at'),
    unread_count: numberOf(raw, 'unread_count'),
  }
}

export function readMessage(raw: RawOf<RowOf<`GET /api/member-cs/sessions/${string}/messages`>>): CsMessage {
  return {
    id: idOf(raw, 'id') ?? 0,
    by_member: numberOf(raw, 'sender_type') === 1,
    member_nickname: textOf(raw, 'member_nickname', 'nickname'),
    content: words(raw.content),
    created_at: textOf(raw, 'created_at'),
    offer: raw.msg_type === 'ad' ? readOffer(extraOf(raw)) : undefined,
  }
}

export function readNotice(raw: RawOf<RowOf<'GET /api/member-notice/list'>>): MemberNotice {
  return {
    id: idOf(raw, 'id') ?? 0,
    title: textOf(raw, 'title'),
    content: textOf(raw, 'content'),
    business_name: textOf(raw, 'business_name'),
    is_read: flagOf(raw, 'is_read'),
    created_at: textOf(raw, 'created_at'),
    isAdvert: raw.msg_type === 'ad_push',
    offer: raw.msg_type === 'ad_push' || raw.coupon_id || raw.redpacket_id ? readOffer(extraOf(raw)) : undefined,
    business_id: idOf(raw, 'business_id'),
    coupon_id: idOf(raw, 'coupon_id'),
    redpacket_id: idOf(raw, 'redpacket_id'),
    coupon_received: flagOf(raw, 'coupon_received'),
    redpacket_received: flagOf(raw, 'redpacket_received'),
    coupon_rests: textOf(raw, 'coupon_rests'),
  }
}
