/** What residents and shops write to each other, as pages read it. */
import type { Coupon } from './coupon'
import type { Id } from './id'

/** Who has a conversation open: the resident or the shop. */
export type TalkSide = 'member' | 'shop'

/** A conversation between a resident and a shop, in the list of one of them. */
export interface CsSession {
  id: Id
  member_id?: Id
  nickname: string
  avatar: string
  business_id?: Id
  business_name: string
  last_message: string
  /** When the last message came, else when the conversation began. */
  last_message_at: string
  unread_count: number
}

export interface CsMessage {
  id: Id
  by_member: boolean
  member_nickname: string
  content: string
  created_at: string
  /** What the shop offers with this message. */
  offer?: Coupon
}

/** A shop's notice to one of its members. */
export interface MemberNotice {
  id: Id
  title: string
  content: string
  business_name: string
  is_read: boolean
  created_at: string
  /** It is all about its offer. */
  isAdvert: boolean
  /** What it brings. */
  offer?: Coupon
  business_id?: Id
  coupon_id?: Id
  redpacket_id?: Id
  coupon_received: boolean
  redpacket_received: boolean
  /** Why nobody can claim it any more: "已领完". */
  coupon_rests: string
}
