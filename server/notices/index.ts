/** Letters from shops to their members. */
import { operator } from '../../src/legal/operator'
import { area, del, get, put } from '../area'
import { refuse, type Backend, type Call } from '../call'
import { unreadMessages } from '../messages'
import { members } from '../accounts/tables'
import { claimsOf, couponRecord } from '../coupons/record'
import { coupons } from '../coupons/tables'
import { shopMembers } from '../members/tables'
import { shops, type Shop } from '../shops/tables'
import type { Store } from '../store'
import { notices, type Notice } from './tables'

export const noticeAnswers = area({
  memberNoticeList: get(call => ({ list: call.store.all(notices, { memberId: call.member.id }, { order: '-id' }).map(notice => noticeRecord(call.store, notice)) })),
  memberNoticeUnread: get(countUnread),
  memberNoticeDetail: get('/:id', call => noticeRecord(call.store, ownNotice(call))),
  memberNoticeRead: put('/:id/read', call => { call.store.change(notices, ownNotice(call).id, { read: true }) }),
  memberNoticeDelete: del('/:id', call => { call.store.remove(notices, ownNotice(call).id) }),
})

const ownNotice = (call: Call) => call.store.first(notices, { id: call.pathId(), memberId: call.member.id }) ?? refuse('通知不存在')

function countUnread(call: Call) {
  const notice_count = call.store.count(notices, { memberId: call.member.id, read: false })
  const cs_count = unreadMessages(call.store, 'member', call.member.id)
  return { count: notice_count + cs_count, notice_count, cs_count }
}

function noticeRecord(store: Store, notice: Notice) {
  const member = store.find(members, notice.memberId)
  const coupon = store.find(coupons, notice.couponId)
  const redpacket = coupon?.kind === 5 ? coupon : undefined
  const received = coupon && claimsOf(store, coupon, member) ? 1 : 0
  return {
    id: notice.id,
    title: notice.title,
    content: notice.text,
    msg_type: !coupon ? 'notice' : notice.advert ? 'ad_push' : 'coupon',
    is_read: notice.read ? 1 : 0,
    created_at: notice.at,
    business_id: notice.shopId,
    // What no shop of the town has written comes from its operator.
    business_name: store.find(shops, notice.shopId)?.name ?? operator.product,
    coupon_id: coupon?.id,
    coupon_received: received,
    redpacket_id: redpacket?.id,
    redpacket_received: redpacket && received,
    extra_data: coupon && { ...couponRecord(store, coupon, member, member?.lastPlace), discount_desc: coupon.title },
  }
}

/** Reaches each of the shop's members; gives how many there are. */
export function sendNotice(backend: Backend, shop: Shop, title: string, text: string): number {
  const readers = backend.store.all(shopMembers, { shopId: shop.id, leftAt: null })
  for (const { memberId } of readers) tellMember(backend, memberId, { shopId: shop.id, title, text })
  return readers.length
}

export function tellMember({ store, sockets }: Pick<Backend, 'store' | 'sockets'>, memberId: number, letter: Pick<Notice, 'shopId' | 'title' | 'text'>) {
  const notice = store.add(notices, { ...letter, memberId })
  sockets.toMember(memberId, 'notice_message', noticeRecord(store, notice))
}
