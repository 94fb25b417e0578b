/** Letters from shops to their members. */
import { area, del, get, put } from './area'
import { refuse, type Backend, type Call } from './call'
import { unreadMessages } from './messages'
import { claimsOf, couponRecord } from './records'
import type { Store } from './store'
import type { Notice, Shop } from './town'

export const notices = area({
  memberNoticeList: get(call => ({ list: ownNotices(call).reverse().map(notice => noticeRecord(call.store, notice)) })),
  memberNoticeUnread: get(countUnread),
  memberNoticeDetail: get('/:id', call => noticeRecord(call.store, ownNotice(call))),
  memberNoticeRead: put('/:id/read', call => { ownNotice(call).read = true }),
  memberNoticeDelete: del('/:id', call => {
    const { id } = ownNotice(call)
    call.store.remove('notices', notice => notice.id === id)
  }),
})

function ownNotices(call: Call) {
  const { id } = call.member
  return call.town.notices.filter(({ memberId }) => memberId === id)
}

const ownNotice = (call: Call) => ownNotices(call).find(({ id }) => id === call.pathId()) ?? refuse('通知不存在')

function countUnread(call: Call) {
  const notice_count = ownNotices(call).filter(({ read }) => !read).length
  const cs_count = unreadMessages(call.store, 'member', call.member.id)
  return { count: notice_count + cs_count, notice_count, cs_count }
}

function noticeRecord(store: Store, notice: Notice) {
  const member = store.find('members', notice.memberId)
  const coupon = store.find('coupons', notice.couponId)
  const redpacket = coupon?.kind === 5 ? coupon : undefined
  const received = coupon && claimsOf(store, coupon, member).length ? 1 : 0
  return {
    id: notice.id,
    title: notice.title,
    content: notice.text,
    msg_type: !coupon ? 'notice' : notice.advert ? 'ad_push' : 'coupon',
    is_read: notice.read ? 1 : 0,
    created_at: notice.at,
    business_id: notice.shopId,
    business_name: store.find('shops', notice.shopId)?.name ?? '',
    coupon_id: coupon?.id,
    coupon_received: received,
    redpacket_id: redpacket?.id,
    redpacket_received: redpacket && received,
    extra_data: coupon && { ...couponRecord(store, coupon, member, member?.lastPlace), discount_desc: coupon.title },
  }
}

/** Reaches each of the shop's members; gives how many there are. */
export function sendNotice({ store, sockets }: Backend, shop: Shop, title: string, text: string): number {
  const members = store.town.memberships.filter(({ shopId }) => shopId === shop.id)
  for (const { memberId } of members) {
    const notice = store.add('notices', { shopId: shop.id, memberId, title, text, read: false, at: new Date().toISOString() })
    sockets.toMember(memberId, 'notice_message', noticeRecord(store, notice))
  }
  return members.length
}
