/** What residents and shops have written to each other, and what shops told their members. */
import { daysAgo } from '../../core/sample/dates'
import type { Store } from '../../core/store'
import { type Conversation, conversations, type Message, messages } from './tables'

type Line = [minutesLater: number, from: Message['from'], text: string, couponId?: number]
interface Talk extends Pick<Conversation, 'memberId' | 'shopId'> {
  ended?: boolean
  began: number
  lines: Line[]
  /** How many at the end the other side hasn't read. */
  unread?: number
}

const MINUTES_A_DAY = 24 * 60

const talks: Talk[] = [
  { memberId: 1, shopId: 33, ended: true, began: 37, lines: [
    [0, 'member', '你好，两室一厅，从书台街搬到银泉大道，周日能来吗？有一台钢琴'],
    [6, 'shop', '能来。钢琴要加一个人，一共 460 元，纸箱我们带，不另外收钱。'],
    [2, 'member', '好，八点半吧'],
    [4, 'shop', '八点半到，车牌尾号 27。楼下有位置停车吗？'],
    [1, 'member', '有，跟门卫说 3 栋就行 👌'],
    [3040, 'shop', '都搬完了，谢谢您！箱子用完放门口，我们路过收走。'],
  ] },
  { memberId: 1, shopId: 25, began: 6, lines: [
    [0, 'member', '肩膀疼了一个星期，推拿之前要先去医院看看吗？'],
    [11, 'shop', '手臂发麻或者抬不起来的话，先去医院拍个片子。只是酸胀的话可以过来，我们先看看再说。'],
    [3, 'member', '就是酸，坐久了。明天晚上七点有空吗'],
    [2, 'shop', '有，给您留陈师傅。饭后隔一个小时再来，会舒服些。'],
    [1, 'member', '谢谢！'],
  ] },
  { memberId: 7, shopId: 1, began: 3, lines: [
    [0, 'member', '晚上十一点还送吗'],
    [2, 'shop', '外卖到十点半，门店到十一点～'],
  ] },
  { memberId: 1, shopId: 1, began: 2, unread: 2, lines: [
    [0, 'member', '桂花糯米小丸子今天还有吗？'],
    [3, 'shop', '有的，都是现煮的，来了等五分钟就好～'],
    [1, 'member', '给老人喝，可以少放糖吗'],
    [1, 'shop', '可以，下单备注“三分糖”。不放糖也行，桂花本身就有一点甜。'],
    [1, 'member', '好，一会儿过来'],
    [1580, 'shop', '老人家喝得惯吗？以后给他煮久一点，更软。'],
    [1, 'shop', '🎁 已为您发放优惠券「奶茶红包」', 2],
  ] },
  { memberId: 6, shopId: 15, began: 1, unread: 1, lines: [
    [0, 'member', '新米到了没有？上次那个五斤装的，帮我留两袋'],
  ] },
  { memberId: 5, shopId: 1, began: 0.2, unread: 2, lines: [
    [0, 'member', '我把伞落在你们店里了，蓝色的，靠窗那张桌子'],
    [1, 'member', '今天下班过来拿，麻烦先收一下'],
  ] },
]

export default function fill(store: Store) {
  for (const { memberId, shopId, ended, began, lines, unread = 0 } of talks) {
    const { id } = store.add(conversations, { memberId, shopId, ended, createdAt: daysAgo(began) })
    let minutes = 0
    const ids = lines.map(([later, from, text, couponId]) => {
      minutes += later
      return store.add(messages, { conversationId: id, from, text, couponId, at: daysAgo(began - minutes / MINUTES_A_DAY) }).id
    })
    const last = ids[ids.length - 1]
    const isShopBehind = lines[lines.length - 1][1] === 'member'
    store.change(conversations, id, { memberReadTo: isShopBehind ? last : last - unread, shopReadTo: isShopBehind ? last - unread : last })
  }
}
