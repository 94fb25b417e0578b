/** What the operator tells its merchants. */
import { area, get, post } from '../../core/area'
import { type MerchantCall, type Paging, refuse } from '../../core/call'
import { operatorNotices } from './tables'

declare module '../../core/calls' { interface Areas { operatorNotice: typeof operatorNoticeAnswers } }
export const operatorNoticeAnswers = area({
  businessNotificationList: get((call: MerchantCall<Paging>) => call.pageOf(operatorNotices, { shopId: call.ownShop.id }, '-id', ({ id, kind, title, text, read, at }) =>
    ({ id, title, content: text, msg_type: kind, is_read: read ? 1 : 0, created_at: at }))),
  businessNotificationUnread: get((call: MerchantCall) => ({ count: call.store.count(operatorNotices, { shopId: call.ownShop.id, read: false }) })),
  businessNotificationRead: post('/:id/read', markRead),
})

function markRead(call: MerchantCall) {
  if (!call.store.change(operatorNotices, { id: call.pathId(), shopId: call.ownShop.id }, { read: true })) refuse('通知不存在')
}
