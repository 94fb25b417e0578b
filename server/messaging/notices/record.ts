import { operator } from '../../../src/legal/operator'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { couponFor, couponRecord, restsSince } from '../../promotion/coupons/record'
import type { Place } from '../../tools/geography/place'
import type { Notice } from './tables'

/** As its reader gets it: how far away the shop is, too. */
export const receivedNotice = (store: Store, notice: Notice) => noticeRecord(store, notice, store.find(members, notice.memberId)?.lastPlace)

/** A notice in the words that its reader's pages and its sender's know. `near` is for the reader alone: from a few distances a shop would know where they are. */
export function noticeRecord(store: Store, notice: Notice, near?: Place) {
  const member = store.find(members, notice.memberId)
  const shop = store.find(shops, notice.shopId)
  const { coupon, isTheirs } = couponFor(store, notice.couponId, notice.memberId)
  const redpacket = coupon?.kind === 5 ? coupon : undefined
  const received = isTheirs ? 1 : 0
  return {
    id: notice.id,
    title: notice.title,
    content: notice.text,
    msg_type: !coupon ? 'notice' : notice.advert ? 'ad_push' : 'coupon',
    send_source: notice.byAi ? 'ai' : 'merchant',
    is_read: notice.read ? 1 : 0,
    created_at: notice.at,
    business_id: shop?.id,
    // What no shop of the town has written comes from its operator.
    business_name: shop?.name ?? operator.product,
    coupon_id: coupon?.id,
    coupon_received: received,
    coupon_rests: coupon && !isTheirs ? restsSince(store, coupon) : undefined,
    redpacket_id: redpacket?.id,
    redpacket_received: redpacket && received,
    extra_data: coupon && { ...couponRecord(store, coupon, member, near), discount_desc: coupon.title },
  }
}
