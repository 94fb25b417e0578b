/** What shops have told their members. */
import type { MemberId } from '../../../src/types/numbers'
import { daysAgo } from '../../core/sample/dates'
import type { NewRow, Store } from '../../core/store'
import { notices } from './tables'

const letters: [daysOld: number, memberId: MemberId, letter: Omit<NewRow<typeof notices>, 'memberId'>][] = [
  [9, 1, { shopId: 25, title: '给老朋友的推拿券', text: '天凉了，肩颈容易紧。满150减30元，周一到周四不用等位。', couponId: 12 }],
  [4, 1, { shopId: 32, title: '空调清洗红包', text: '换季洗一次，风更干净，也省电。红包上门时直接抵扣。', couponId: 17, advert: true }],
  [1, 1, { shopId: 7, title: '十张咖啡券，慢慢喝', text: '每天一杯的话，够喝两个星期。', couponId: 7, advert: true }],
  [0.3, 1, { shopId: 7, title: '周六晚一个小时开门', text: '周六上午换磨豆机，十点开门。早来的朋友可以先在门口的长椅上坐坐，热水管够。' }],
  [0.3, 3, { shopId: 1, title: '今晚上新', text: '桂花糯米小丸子，热乎乎一小碗，到店报会员名字多加一勺。' }],
  [0.3, 5, { shopId: 1, title: '今晚上新', text: '桂花糯米小丸子，热乎乎一小碗，到店报会员名字多加一勺。' }],
]

export default function fill(store: Store) {
  for (const [daysOld, memberId, letter] of letters) store.add(notices, { ...letter, memberId, read: daysOld > 3, at: daysAgo(daysOld) })
}
