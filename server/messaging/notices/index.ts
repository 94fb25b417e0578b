/** Notices from shops to their members. */
import { area, del, get, post, put } from '../../core/area'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { members } from '../../identity/accounts/tables'
import { membership } from '../../loyalty/members/membership'
import { unreadMessages } from '../messages'
import { noticeRecord, receivedNotice } from './record'
import { countReaders, sendByHand } from './send'
import { notices } from './tables'

export { sendNotice, tellMember } from './send'

declare module '../../core/calls' { interface Areas { notice: typeof noticeAnswers } }
export const noticeAnswers = area({
  memberNoticeList: get(listNotices),
  memberNoticeUnread: get(countUnread),
  memberNoticeDetail: get('/:id', call => receivedNotice(call.store, ownNotice(call))),
  memberNoticeRead: put('/:id/read', call => { call.store.change(notices, ownNotice(call).id, { read: true }) }),
  memberNoticeDelete: del('/:id', call => { call.store.change(notices, ownNotice(call).id, { deleted: true, read: true }) }),
  merchantNoticeReach: get(countReaders),
  merchantNoticeSend: post(sendByHand),
  merchantNoticeSent: get('/:id', showSent),
})

const ownNotice = (call: Call) => call.store.first(notices, { id: call.pathId(), memberId: call.member.id, deleted: false }) ?? refuse('通知不存在')

function listNotices({ store, member }: Call) {
  return { list: store.all(notices, { memberId: member.id, deleted: false }, { order: '-id' }).map(notice => receivedNotice(store, notice)) }
}

function countUnread(call: Call) {
  const notice_count = call.store.count(notices, { memberId: call.member.id, read: false })
  const cs_count = unreadMessages(call.store, 'member', call.member.id)
  return { count: notice_count + cs_count, notice_count, cs_count }
}

/** As its reader got it, for the shop that sent it. */
function showSent(call: MerchantCall) {
  const shop = call.ownShop
  const notice = call.store.first(notices, { id: call.pathId(), shopId: shop.id }) ?? refuse('站内信不存在')
  const member = call.store.find(members, notice.memberId)
  const known = membership(call.store, shop.id, notice.memberId)
  return {
    ...noticeRecord(call.store, notice), member_id: notice.memberId, member_name: known?.name ?? member?.nickname ?? '', member_phone: known?.phone ?? '',
  }
}
