/** Figures from the shop's records, under all that a question says at once. */
import { expect, test } from 'vitest'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { coupons } from '../../promotion/coupons/tables'
import { openTown } from '../../runtime/town'
import { orders } from '../../sales/orders/tables'
import { answerMerchant } from './answer-merchant'

const store = openTown()
const shop = store.find(shops, 1)!
const ask = (question: string) => answerMerchant({ store, shop, question }, []).text

test.each([
  // What lies in several records narrows together, each with its own days and its own sum.
  ['上个月入会的人有几个用了券', /^上个月入会、用过券的会员有11位/], ['一个月没来但卡里还有钱的是哪些人', /^近30天没来过、卡里有钱的会员一位也没有/], ['消费过一千块以上，又有半个月没来的，是哪个', /^花了1000元以上、近15天没来过的会员有1位：养猫的豆豆/],
  ['消费前三名的客人，哪个最久没来', /最久没来的是会做饭的小满（尾号\d{4}）（14天没来）/], ['阿澄上个月拉的人到现在一共消费了几多', /^上个月阿澄带来的会员花了1329元，共3位/], ['来得最多的五个人里头有没有哪个没办卡的', /^来得最多的5位、没办会员卡的会员一位也没有/],
  ['这个月来了几个新会员，比上个月多吗', /本月7位，上个月同期9位/], ['桂花奶茶多少钱一杯', /^金桂珍珠奶茶售价15元/],
  // So do goods, and two of them are set beside each other.
  ['珍珠奶茶比柠檬茶多卖几杯', /^金桂珍珠奶茶多39份：/], ['十五块以下的饮料哪个卖得最好', /卖得最好的是金桂珍珠奶茶（60份）/], ['最贵的是哪款，这个月卖了几杯', /满杯橙橙茶本月卖了6份；西柚桂花饮本月卖了2份/],
  ['库存最多的那款是不是卖得最好的', /^库存最多的是手打柠檬茶.*卖得最好的是金桂珍珠奶茶/], ['除了珍珠奶茶，别的一共卖了几杯', /^除了金桂珍珠奶茶，商品卖了65份/], ['柠檬茶一杯成本四块五，上个月赚了几多钱', /^一份赚9.50元/],
  // Bookings, payments, coupons, cards, staff and reviews, with sums, exceptions and what lies beyond a limit.
  ['今天六点那两个预订加起来多少钱', /^今天六点预订一共33元/], ['今天晚上的预订，除了豆豆那杯珍珠奶茶还有谁的', /有1位：养猫的豆豆/], ['今天要取的比昨天要取的多几单', /^一样多：/], ['昨天二十块以上的有几笔，一共多少', /^昨天20元以上7笔，收款548元，其中卖会员卡和充值300元/],
  ['代金券和见面券哪个用得多，多几张', /^到店代金券多56张/], ['十一月领的见面券用掉了几张', /^11月领走、用掉的见面券有11张/], ['按用掉的比例算，哪张券最好', /^到现在用掉的比例最高的是到店代金券（77%）/], ['常客储值卡和安家茶储值卡，哪个卖得多，余下多少钱', /^常客储值卡多7张：.*2622元/],
  ['阿澄和小满哪个拉的人多，多几个', /^阿澄多5位/], ['除了小满，其他店员一共拉了几个人', /^除了小满，员工拉了14位/], ['五星好评里头有冇得人提到珍珠', /^有，.*“珍珠”的评价有1条：小安/], ['库存不到二十的有哪几样', /^库存不到20份的商品一款也没有/],
  ['老徐和陈叔谁来得勤', /^早起的老徐（尾号\d{4}）多2次/], ['哪张券一张都没用出去', /^没用掉过的券有3种：会员折扣券/], ['除了代金券别的券用了几张', /^除了到店代金券，券用掉30张/],
  ['这个星期有没有人退单，退了多少钱', /^有，本周取消的预订有1个.*退款不经过App/],
  // What is cancelled has its own time, whenever it was ordered; what is still to do counts for the day that it is due.
  ['十一月份线上订单有几单取消了的', /^11月取消的预订有2个/], ['今天有哪些订单还没处理', /^今天还没来取的预订有2个/],
  ['还有几个订单没核销', /^还没核销的预订有2个/],
  ['今天上午有几单是用余额付的', /收款一笔也没有/], ['储值卡一共还有多少钱没用掉', /^储值卡还有2851元/],
  // Takings of a part, and without something.
  ['早上这一段的生意占全天几成', /^占10%/], ['除掉卖卡充值的，这个月光卖茶卖了几多', /本月收款6582元/], ['这个月收了多少，不要算充值', /本月收款6582元/], ['这个月礼拜六平均一天卖几多钱，跟礼拜天比呢', /周六多116.33元/], ['晚上八点以后哪款卖得最好', /晚上八点以后卖得最好的是金桂珍珠奶茶/],
  // Two things at once are both told, each once; what is the same on any day has no day.
  ['环境和服务打几分', /环境4分，服务5分/], ['这周有多少是新顾客', /^本周入会的会员有/], ['这周新来了几个会员，是谁拉来的', /^本周入会的会员有1位：会做饭的王姐（尾号\d{4}），小桃带来的。/], ['王姐昨天充了多少钱，送了多少', /300元.*送了60元/], ['昨天支付宝收了几笔，一共多少', /^昨天支付宝4笔，收款105元。\n/], ['我家最贵的是哪杯，哪杯最便宜', /最便宜的是桂花糯米小丸子（9元）/],
  ['一天里头几点最忙，晚上要不要多排个人', /17点到18点（37笔）/], ['最近三十天哪个最没人点', /卖得最少的是/], ['上个周末哪天生意好，差多少', /差291元/], ['这个星期会员有多少个', /^会员有33位/],
  // A thing is known by its sums, by half of its name, or by what people call it.
  ['三百的那个储值卡这个月卖了几张', /^本月卖出的常客储值卡有4张/], ['满30减5那张券还剩多少没领', /^奶茶见面券还剩943张/], ['金桂十杯卡只剩一两次的有哪些人', /^还剩1到2次的金桂奶茶十杯卡一张也没有/],
  // What was named, the next question is about, too, whatever else might be used, left or worst.
  ['奶茶红包领了多少个，用掉了多少', /^奶茶红包领走214个，.*花没花不分开记/], ['书台街陈叔今天来过没，花了多少', /今天花了53元/], ['这周每天收了多少，哪天最差', /最少的是12月21日周一/], ['累计消费满一千块的会员有几个，都是谁', /有11位：\n· 早起的老徐/],
  // Whom no record knows is told; nobody hears of all the others instead.
  ['张三的电话是多少', /^没有找到“张三”，会员里没有记/], ['我的会员卡哪张快到期', /^(?!没有找到)/],
  // Those whom one table knows, another tells more of.
  ['预订的人里有没有新客', /^预订里，有，.*入会的会员有2位/], ['松竹和青禾哪家给我介绍的客人多', /^近30天青禾多1位/],
  // Each time is the one that they mean.
  ['昨天下午三点以后收了多少钱', '207元'], ['上个礼拜六跟再上一个礼拜六比，哪天卖得多', /^上周六比上上周六多/], ['今年头一个月生意怎么样', /^今年1月没有记录/], ['下午两点到四点平时能来几单', /平均每天2笔/],
  ['会员里头有几个是要少糖的', /“少糖”标签的会员有2位/], ['储值卡里余额不到二十块的有哪几个', /不到20元的储值卡有3张/], ['库存只剩三十份或者更少的有哪些', /^库存30份以下的商品有2款/], ['上个月珍珠奶茶和这个月柠檬茶各卖了多少', '上个月金桂珍珠奶茶38份，本月手打柠檬茶8份'], ['除了珍珠奶茶，上个月哪个预订得最多', '预订最多的是手打柠檬茶（10个）'], ['红包账户里还剩多少钱，够再发一百二十个两块的吗', /还有200元，不够，还差40元/],
  ['上个周末比再前一个周末收得多不多', /^没有，上个周末比上上个周末少/], ['上周五十块以上的单子占几成', /^占19%：上周50元以上/], ['十一月份平时一天大概几笔生意，周末不算', /^11月除周末外.*平均每天11/], ['周末的客人是不是比平时多，多几成', /%）：周末\d+(?:\.\d)?位/],
  ['第一次来的，上个月有几个', /^上个月头一回来的会员有\d+位/], ['上个月来过的哪几个没来了', /^上个月来过、后来没来过的会员/], ['珍珠奶茶打八五折多少钱', /^打八五折是12.75元/], ['有多少人用了券来买东西的', /^\d+位客人/],
  ['还有哪些评价没回，五星的不用管', /^不是5分，还没回的评价有1条：老陈爱喝汤/],
])('%s', (question, says) => expect(ask(question)).toMatch(says))

test('what is called by a time names none, and one customer’s things are told as their pages show them', () => {
  const town = openTown()
  const ask = (question: string) => answerMerchant({ store: town, shop: town.find(shops, 1)!, question }, []).text
  town.add(coupons, { title: '圣诞红包', kind: 5, value: 200 as Fen, shopId: 1 as ShopId, total: 10, claimed: 3 })
  expect(ask('圣诞红包领了几个')).toMatch(/^圣诞红包领走3个/)
  expect(ask('圣诞红包停了吗')).toMatch(/^圣诞红包停了/)
  expect(ask('今天卡卖了多少钱')).toMatch(/^今天.*卡/)
  town.add(orders, { number: '1', verifyCode: '1', shopId: 1 as ShopId, memberId: 1 as MemberId, type: 4, lines: [], total: 0 as Fen, state: 'done', doneAt: new Date().toISOString() })
  expect(ask('最近一单是什么')).toMatch(/最近的是小安的预约/)
  expect(ask('这个月卖了什么')).toMatch(/卖得最好的是金桂珍珠奶茶/)
  expect(ask('小安的评价说了什么')).toMatch(/小安.*给5分：“桂花味很正/)
  expect(ask('小安明天几点来')).toMatch(/^明天小安的预订还没有/)
})
