/** Whoever asks one plain question after another gets the answer that it gets alone; of figures the days stay, until others are named. */
import { expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { members } from '../../identity/accounts/tables'
import { openTown } from '../../runtime/town'
import { answerMerchant } from '../adviser/answer-merchant'
import { answerResident } from '../assistant/answer-resident'
import { newConversation } from '../assistant/conversations'
import { townOf } from '../assistant/find/town'

const store = openTown()
const asker = { store, town: townOf(store), now: new Date(2026, 11, 22, 12, 15), place: { latitude: 29.8531, longitude: 114.3220 }, district: '咸安区', offers: [], member: store.find(members, 1) }
const shop = store.find(shops, 1)!

const residents = [
  '附近有什么好吃的', '想吃火锅', '怎么改手机号', '附近有没有已经开门的早餐', '安家茶几点关门', '我有哪些优惠券', '家里马桶堵了', '新米多少钱一袋', '哪里在招人', '我上个月花了多少',
  '想买束花送老师', '怎么开店', '慢桥能带狗吗', '有没有二手自行车', '今天有什么优惠', '哪家理发店评分高', '我的订单在哪看', '咖啡卡还剩几次', '打羽毛球去哪', '热干面多少钱一碗',
  '镇上有没有招工的', '火锅有什么优惠券', '不想收到那么多通知在哪关', '？',
]
const merchants = [
  '今天收了多少', '有没有差评', '昨天几单', '这个月哪款卖得最好', '怎么发优惠券', '今年哪个会员花得最多', '这周和上周比怎么样', '沉睡会员有哪些', '珍珠奶茶还有货吗', '上周优惠券用了几张',
  '怎么改营业时间', '明天有几个预约', '这个月员工带来多少会员', '会员一共多少人', '生意不好怎么办', '写个明天停水的通知', '上个月收了多少', '这个月哪天最忙', '红包还剩多少钱', '怎么退款', '？',
]

test.each(residents)('a resident has asked %s', first => {
  const before = answerResident(asker, first, newConversation()).text
  const after = (question: string) => answerResident(asker, question, { ...newConversation(), turns: [{ question: first, answer: before }] }).text
  const others = residents.filter(question => question !== first)
  expect(others.map(after)).toEqual(others.map(question => answerResident(asker, question, newConversation()).text))
})

test.each(merchants)('a merchant has asked %s', first => {
  const turns = [{ question: first, answer: answerMerchant({ store, shop, question: first }, []).text }]
  const others = merchants.filter(question => question !== first)
  expect(others.map(question => answerMerchant({ store, shop, question }, turns).text)).toEqual(others.map(question => answerMerchant({ store, shop, question }, []).text))
})
