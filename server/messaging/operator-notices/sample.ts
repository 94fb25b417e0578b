import { daysAgo } from '../../core/sample/dates'
import type { NewRow, Store } from '../../core/store'
import { merchants } from '../../identity/accounts/tables'
import { operatorNotices } from './tables'

export const after = ['accounts']

const notices: (Omit<NewRow<typeof operatorNotices>, 'shopId' | 'at'> & { age: number })[] = [
  { age: 26, kind: 'policy', read: true, title: '会员信息授权书已更新', text: '新增手机号授权说明，已入会的会员不受影响。您可以在“设置 > 协议与政策”中查看全文。' },
  { age: 9, kind: 'activity', read: true, title: '淦河夜市周报名开始', text: '本月最后一周，淦河两岸的门店可以免费报名夜市专题。报名后，您的红包和优惠券会优先出现在附近居民的首页。' },
  { age: 1.2, kind: 'system', title: '今晚 2:00 至 3:00 系统维护', text: '维护期间收款不受影响，优惠券核销和数据看板可能稍有延迟。' },
]

export default function fill(store: Store) {
  for (const { shopId } of store.all(merchants)) {
    for (const { age, ...notice } of notices) store.add(operatorNotices, { ...notice, shopId, at: daysAgo(age) })
  }
}
