import { expect, test } from 'vitest'
import { choicesOf } from '../../../../src/shared/sizes'
import { products } from '../../../catalog/products/tables'
import { members } from '../../../identity/accounts/tables'
import { openTown } from '../../../runtime/town'
import { answerResident } from '../answer-resident'
import { newConversation } from '../conversations'
import { townOf } from '../find/town'

const store = openTown()
const ask = (...talk: string[]) => {
  const [begun, asker] = [newConversation(), { store, town: townOf(store), now: new Date(), place: { latitude: 29.84, longitude: 114.32 }, district: '咸安区', offers: [], member: store.find(members, 1) }]
  return talk.map(question => answerResident(asker, question, begun).text).at(-1)!
}

test.each<[question: string, says: string]>([
  ['四个人一人一杯金桂珍珠奶茶，六十块够不够', '刚好够。一共60元'],
  ['做个手绘美甲再剪个头，两百块够不够', '不够，还差16元。一共216元'],
  ['一百块钱能烤几多串羊肉串', '羊肉串（10串）38元'],
  // A shop's extras come before what another sells by that name.
  ['热干面加个卤蛋再来碗绿豆汤，十五块够吗', '够，还剩3元。一共12元：樟树下热干面的招牌热干面（卤蛋）9元'],
  ['草莓蛋糕升到八寸，再插个生日牌子，一起几多钱', '一共183元'],
  ['三杯桂花拿铁，我们自己带杯子，一共多少', '72元。店里写着“自带杯减3元”，没算在内'],
  ['半夜十二点喊人来开锁要几多钱', '80元：大多不伤锁，开不了不收钱，大约30分钟，24小时。店里写着“夜里十点后加收30元”'],
  // The pack that costs least counts, and so does what stands in a name.
  ['买二十斤新米，怎么买最便宜', '（10斤×2）144元'],
  ['四个面窝加两杯豆浆多少钱', '一共14元'],
  ['两小时保洁再擦六扇窗户，总共几多钱', '一共188元'],
  ['两只十五斤的狗一起洗澡要几多钱', '小型犬洗澡（2只）136元'],
  ['冰糖橙买整箱划算还是买两个五斤的划算', '整箱10斤划算：整箱10斤48元，一斤4.80元'],
  ['番茄锅加两份牛肉一个时蔬拼盘，用满100减20的券要付几多', '一共150元，用券减20元，付130元'],
  ['一个礼拜去三次健身房，办季卡划算还是买十次卡', '健身季卡368元：不限时长，含淋浴。山野健身工坊的十次卡199元'],
  ['肩颈舒缓买十次卡，比一次一次做省几多', '肩颈舒缓十次卡780元，10次'],
  ['推拿卡里的钱够不够做十次肩颈舒缓', '卡里有884元，不够，还差96元'],
  ['橙几的爆橙茉莉买三杯多少钱', '一共54元：橙几鲜果茶的爆橙茉莉（3杯）54元。店里写着“第二杯半价”'],
  ['蜂蜜来三斤一共多少', '一共174元'],
  ['三代同堂六人餐现在多少，原价多少', '398元，原价486元'],
  ['咖啡和蛋糕一起买，三十块够吗', '不够，还差20元'],
  ['老火锅四个人，三百块够不够', '4个人大约312元，不够'],
  ['足浴双人套餐能不能用券', '在支付页点“优惠券可用”那一行'],
  ['牛肉粉和牛肉面哪个便宜', '酸菜牛肉粉便宜，少1元'],
  ['修脚和泡脚一起多少钱', '一共146元'],
  ['买两斤葡萄送到家要多少钱', '送到家要多少，店里没写，打电话问：0715-5550116'],
  // A child's birthday asks for no haircut.
  ['孙伢过生日，要个八寸草莓蛋糕，一共几多钱', '一共178元'],
])('%s', (question, says) => { expect(ask(question)).toContain(says) })

test.each<[...talk: string[], says: string]>([
  // What was chosen stays on the list: they add to it, leave out, swap and count anew.
  ['羊肉串来20串 加一壶米酒 多少钱', '再加一份烤翅呢', '一共128元'],
  ['羊肉串来20串 加一壶米酒 多少钱', '米酒不要了', '一共76元'],
  ['桂巷早点铺几点关门', '面窝豆皮各一份', '再来两个肉包', '包子换成烧麦', '一共21元'],
  ['橙子买5斤多少钱', '再加两斤葡萄呢', '橙子换成3斤的呢', '一共39.60元'],
  ['请人打扫卫生多少钱', '擦玻璃一扇15 我家八扇呢', '一共120元'],
  ['请人打扫卫生多少钱', '四个小时的加八扇玻璃 一共多少', '一共318元'],
  ['淦河岸老火锅有套餐吗', '四人餐再加两盘牛肉 一共多少', '一共352元'],
  ['晚上想带朋友去泡脚', '我们六个人泡那个88的 总共多少', '那三个人呢', '一共264元'],
  ['初三数学找个家教', '好吧 那一节课多少 一个月八节', '一共800元'],
  ['藕香人家有宝宝椅吗', '三个人大概多少', '六个人呢', '6个人大约372元'],
  // With what lies on their card, and what their coupon takes off.
  ['松竹推拿我还剩多少', '够按几次肩颈', '够9次，还剩2元'],
  ['我还有哪些券没用', '剪个头发多少钱 用了这张券呢', '付38元'],
])('%s, %s', (...talk) => { const says = talk.pop()!; expect(ask(...talk)).toContain(says) })

test('of a size in several kinds the plain one is meant', () => {
  const groups = [{ name: '杯型', values: ['中杯', '大杯\n20'] }, { name: '温度', values: ['少冰', '热饮\n+1'] }]
  store.change(products, 102, { specs: choicesOf(groups, 1700) })
  expect(ask('两杯大杯青砖厚乳茶多少钱')).toContain('一共40元')
  expect(ask('大杯热饮青砖厚乳茶多少钱')).toContain('一共21元')
})
