/** Figures from the shop's records, under all that a question says at once. */
import { expect, test } from 'vitest'
import { shops } from '../../../catalog/shops/tables'
import { openTown } from '../../../runtime/town'
import { answerFor } from '../answer'

const store = openTown()
const shop = store.find(shops, 1)!
const ask = (question: string) => answerFor({ store, shop, question }, { asked: [], answer: '' }).text

test.each([
  // What lies in several records narrows together, each with its own days and its own sum.
  ['上个月入会的人有几个用了券', /^上个月入会的12位会员里，用过券的有11位/], ['一个月没来但卡里还有钱的是哪些人', /^近30天没来过的4位会员里，卡里有钱的一位也没有/], ['消费过一千块以上，又有半个月没来的，是哪个', /^消费1000元以上的.*近15天没来过的有1位：养猫的豆豆/],
  ['消费前三名的客人，哪个最久没来', /^会做饭的小满（14天没来）/], ['阿澄上个月拉的人到现在一共消费了几多', /^一共1291元.*上个月阿澄带来的3位/], ['来得最多的五个人里头有没有哪个没办卡的', /^没有，.*都有会员卡/],
  // So do goods, and two of them are set beside each other.
  ['珍珠奶茶比柠檬茶多卖几杯', /^金桂珍珠奶茶多39份：/], ['十五块以下的饮料哪个卖得最好', /^金桂珍珠奶茶（60份），在售价15元以下的3款里/], ['最贵的是哪款，这个月卖了几杯', /^满杯橙橙茶（19元，6份）和西柚桂花饮（19元，2份）一样/],
  ['库存最多的那款是不是卖得最好的', /^不是，库存最多的是手打柠檬茶/], ['除了珍珠奶茶，别的一共卖了几杯', /^一共65份/], ['柠檬茶一杯成本四块五，上个月赚了几多钱', /^104.5元：/],
  // Each time is the one that they mean.
  ['上个周末比再前一个周末收得多不多', /^没有，上个周末比上上个周末少/], ['上周五十块以上的单子占几成', /^上周50元以上/], ['十一月份平时一天大概几笔生意，周末不算', /^11月除周末外平均每天11笔/],
])('%s', (question, says) => expect(ask(question)).toMatch(says))
