/** Those who live in the town beside the few who have a story. */
import type { Chance } from '../../core/sample/chance'
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'

const COUNT = 90

const before = ['爱吃', '早起的', '不加班的', '温泉路', '书台街', '想去海边的', '胖胖的', '骑车的', '晒太阳的', '怀德路', '等风来的', '养猫的', '慢慢走的', '淦河边的', '会做饭的']
const after = ['小周', '王姐', '橘子', '木木', '大刘', '阿芳', '石头', '豆豆', '老徐', '月亮', '小满', '陈叔']

/** Gives their ids. Those with a story do what their own part of the sample says. */
export function residentsOf(store: Store, chance: Chance): number[] {
  return Array.from({ length: COUNT }, (_, index) => store.add(members, {
    nickname: before[index % before.length] + after[(index * 5) % after.length],
    avatar: `/media/town/avatar-${index % 20 + 1}.svg`,
    // Some haven't told theirs.
    phone: index % 9 ? `1390000${String(1000 + index)}` : undefined,
    openid: `resident-${index + 1}`,
    lastPlace: { latitude: 29.84 + chance.next() * 0.03, longitude: 114.31 + chance.next() * 0.025 },
    createdAt: daysAgo(chance.between(70, 700)),
  }).id)
}
