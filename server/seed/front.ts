/** What stands around the conversation on the first screen. */
import type { Announcement, GuideLine, QuickEntry } from '../town'

const lines: Omit<GuideLine, 'id' | 'shown' | 'tapped'>[] = [
  { couponId: 2 },
  { couponId: 6, text: '想吃蛋糕？满88减15元，点开就能领' },
  { text: '今天全城有哪些优惠？点开看看' },
  { couponId: 16, text: '保洁首单减20元，周末家里亮堂堂' },
]
export const sampleGuideLines = (): GuideLine[] => lines.map((line, index) => ({ ...line, id: index + 1, shown: 0, tapped: 0 }))

const announcements: Omit<Announcement, 'id'>[] = [
  { title: '火锅满100减20元', content: '二楼靠窗看得见淦河，周末请提前订位', couponId: 3 },
  { title: '书台街明天上午停水', content: '1到60号明天8点到12点检修停水，今晚先存点水。' },
  { title: '买书满59减10元', content: '店里还有半价的旧书架子', couponId: 24 },
  { title: '安家茶上了新的桂花糯米小丸子', content: '热乎乎一小碗', shopId: 1 },
]
export const sampleAnnouncements = (): Announcement[] => announcements.map((announcement, index) => ({ ...announcement, id: index + 1 }))

const entries: [name: string, linkType: QuickEntry['linkType'], link?: string][] = [
  ['扫一扫', 2],
  ['逛商城', 1, '/pages/mall/index'],
  ['卡包', 1, '/pages/my/my-coupon'],
  ['便民服务', 1, '/pages/community/community?tab=service'],
  ['商户中心', 3, '/pages/merchant/ai-manager'],
]
export const sampleQuickEntries = (): QuickEntry[] => entries.map(([name, linkType, link], index) => ({ id: index + 1, name, linkType, link }))
