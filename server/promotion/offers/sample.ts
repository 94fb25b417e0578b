/** What stands around the conversation on the first screen. */
import type { NewRow, Store } from '../../core/store'
import { announcements } from './tables'

const news: NewRow<typeof announcements>[] = [
  { title: '火锅满100减20元', content: '二楼靠窗看得见淦河，周末请提前订位', couponId: 3 },
  { title: '书台街明天上午停水', content: '1到60号明天8点到12点检修停水，今晚先存点水。', districtCode: '421202' },
  { title: '买书满59减10元', content: '店里还有半价的旧书架子', couponId: 24 },
  { title: '安家茶上了新的桂花糯米小丸子', content: '热乎乎一小碗', shopId: 1 },
]

export default function fill(store: Store) {
  for (const announcement of news) store.add(announcements, announcement)
}
