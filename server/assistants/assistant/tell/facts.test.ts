import { beforeAll, expect, test } from 'vitest'
import type { Store } from '../../../core/store'
import { members } from '../../../identity/accounts/tables'
import { openTown } from '../../../runtime/town'
import { answerResident } from '../answer-resident'
import { newConversation } from '../conversations'
import { townOf } from '../find/town'

let store: Store
beforeAll(() => { store = openTown() })

/** The shop's own words answer, whatever condition the question has: people see for themselves whether it is theirs. */
test.each<[question: string, line: string]>([
  ['慢桥咖啡这个星期六早上八点半开门吗', '慢桥咖啡写着“周六上午换磨豆机，十点开门”'],
  ['夜潮烧烤凌晨一点四十去，还点得到东西不', '一点半停止点单'],
  ['桂巷早点铺下午两点去还有豆皮冇', '每天05:30-13:00'],
  ['云絮糖水铺这个周末能去吃不', '云絮糖水铺写着“墙刷好就开门'],
  ['青禾买三十块钱的菜，给送到屋里不', '“三公里内满39元'],
  ['青禾离我家五公里，满了一百块送不送', '三公里内'],
  ['素织衣舍买的裤子第八天了，还能换吗', '七天可换'],
  ['修安修好了两个月又坏了，还保修吗', '保修90天'],
  ['松竹推拿怀了孕能去按不，六个月了', '孕期'],
  ['锁事开锁没带身份证给不给开', '身份证'],
  ['锁事下午三点开锁要加钱吗', '夜里十点后加收30元'],
  ['毛球宠物收不收五十斤的大狗，洗一次几多钱', '中大型犬洗澡128元'],
  ['小彩笔三岁半能学钢琴吗', '五岁起'],
  ['麦垛蛋糕房晚上七点订蛋糕，今天拿得到吗', '提前三小时'],
  ['星期天晚上九点半去山野健身还能练好久', '22:30'],
  ['慢桥咖啡周六下午能包场吗', '工作日'],
  ['修安上门看一下空调要钱不', '上门检查费30元'],
  ['山脚鸡汤馆的整只鸡马上能吃上吗', '提前两小时'],
  ['竹里米粉能刷卡付吗', '只收现金和扫码'],
  ['晨露花坊订花送到武汉，能送吗', '晨露花坊写着“每周三次到花，城区两小时送到”'],
  ['慢桥咖啡周末去，能不能包场', '工作日'],
  ['拾剪造型染头发会不会伤头发', '拾剪造型写着“植物染发'],
  ['锁事换个锁芯，锁芯另外算吗', '含C级锁芯一个'],
  ['山野健身有年卡吗', '不用办年卡'],
  ['拾剪造型要办卡才能剪吗', '不推销办卡'],
  ['锁事开锁会不会把锁弄坏', '锁事开锁换锁写着“上门开锁80元：大多不伤锁'],
  ['麦垛的蛋糕能放两天吗', '麦垛蛋糕房写着“蛋糕请冷藏，当天吃完”'],
  ['藕香人家的藕汤要提前订不', '逢年过节'],
  // What they sell says it, too; of several bounds the nearest is told.
  ['小彩笔教钢琴吗', '小彩笔艺术教室写着“钢琴一对一150元'],
  ['三十五公斤的狗毛球能洗吗', '毛球宠物洗护写着“中大型犬洗澡128元：10到30公斤'],
  // Two questions get two answers.
  ['泉里足浴半夜十二点半还开着吧？刚喝了酒能泡不', '请勿泡脚'],
  ['山野健身工坊练完能洗澡吗，要自己带毛巾不', '请自带毛巾'],
  // What no line tells is said to be unknown.
  ['慢桥咖啡有没有无线网', '这一点慢桥咖啡没写明，打电话问最快：0715-5550107'],
])('%s', (question, line) => {
  const asker = { store, town: townOf(store), now: new Date(), district: '咸安区', offers: [], member: store.find(members, 1) }
  const { text } = answerResident(asker, question, newConversation())
  expect(text).toContain(line)
})
