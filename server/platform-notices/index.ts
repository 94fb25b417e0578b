/** What the platform tells its merchants. */
import { area, get, post } from '../area'
import { type MerchantCall, type Paging, refuse } from '../call'
import { platformNotices } from './tables'

declare module '../calls' { interface Areas { platformNotice: typeof platformNoticeAnswers } }
export const platformNoticeAnswers = area({
  businessNotificationList: get((call: MerchantCall<Paging>) => call.pageOf(platformNotices, { shopId: call.ownShop.id }, '-id', ({ id, kind, title, text, read, at }) =>
    ({ id, title, content: text, msg_type: kind, is_read: read ? 1 : 0, created_at: at }))),
  businessNotificationUnread: get((call: MerchantCall) => ({ count: call.store.count(platformNotices, { shopId: call.ownShop.id, read: false }) })),
  businessNotificationRead: post('/:id/read', markRead),
})

function markRead(call: MerchantCall) {
  if (!call.store.change(platformNotices, { id: call.pathId(), shopId: call.ownShop.id }, { read: true })) refuse('通知不存在')
}
