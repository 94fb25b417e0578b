import { beforeAll, expect, test } from 'vitest'
import type { Fen, MemberId, ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { addShop, noteCalculated, offerTechnician } from '../../catalog/shops/changes'
import type { Store } from '../../core/store'
import { members } from '../../identity/accounts/tables'
import { openTown } from '../../runtime/town'
import { orders } from '../../sales/orders/tables'
import { answerResident } from './answer-resident'
import type { Asker } from './asker'
import { newConversation } from './conversations'
import { townOf } from './find/town'

let store: Store
beforeAll(() => { store = openTown() })

const at = (hour: number, asker: Partial<Asker> = {}): Asker => ({
  store, town: townOf(store), now: new Date(2026, 11, 22, hour, 15), place: { latitude: 29.8531, longitude: 114.3220 }, district: '咸安区', offers: [], ...asker,
})
const ask = (asker: Asker, ...questions: string[]) => {
  const conversation = newConversation()
  return questions.map(question => answerResident(asker, question, conversation)).at(-1)!
}

test('a town without shops says so, and how one opens', () => {
  const empty = openTown(undefined, false)
  expect(ask(at(12, { store: empty, town: townOf(empty), district: undefined }), '附近有什么好吃的')).toMatchObject({ text: expect.stringContaining('还没有商家'), suggestions: [{ text: '申请入驻' }, {}] })
})

test('a town without anything to eat says so, and doesn’t offer the same question again', () => {
  const village = openTown(undefined, false)
  addShop(village, 1, { name: '周记修鞋', type: 2, categoryId: 31 })
  const { text, suggestions } = ask(at(12, { store: village, town: townOf(village), district: undefined }), '附近美食')
  expect(text).toContain('没有')
  expect(suggestions?.map(suggestion => suggestion.text)).toEqual(['问问街坊', '今天有什么优惠', '找师傅上门'])
})

test('a new town knows where its restaurants are and what one pays there, and nobody takes a word by hiring it', () => {
  const village = openTown(undefined, false)
  const menus: [name: string, prices: Fen[], averageSpend?: Fen][] = [['聚旺火锅', [500, 3800, 5800]], ['小巷面馆', [300, 600, 9900]], ['阿婆饭庄', [200], 4500], ['新开的店', []]]
  menus.forEach(([name, prices, averageSpend], index) => {
    const shopId = index + 1 as ShopId
    addShop(village, shopId, { name, type: 4, categoryId: 17, address: '温泉路8号', districtCode: index ? '421202' : '421200', hours: '00:00-23:59' })
    noteCalculated(village, shopId, { averageSpend })
    for (const price of prices) village.add(products, { shopId, name: `招牌菜${price}`, type: 4, price })
  })
  offerTechnician(village, { id: 1, shopId: 2, name: '火锅', position: '技师', active: true })
  const told = (question: string) => {
    const { text, shops } = ask(at(12, { store: village, town: townOf(village) }), question)
    expect(text).not.toContain('暂时没有')
    return shops?.map(({ name }) => name)
  }
  expect(told('人均15元以下的餐馆')).toEqual(['小巷面馆'])
  expect(told('最贵的餐馆')).toEqual(['阿婆饭庄', '聚旺火锅', '小巷面馆', '新开的店'])
  expect(told('火锅在哪')).toEqual(['聚旺火锅'])
})

test('whoever asks for the town’s coupons after talk of one shop hears that there are none', () => {
  expect(ask(at(12), '小龙虾多少钱', '今日优惠').text).toContain('没有能领的券')
})

test.each<[question: string, hour: number, first: string | undefined, says: string]>([
  ['中午吃什么', 12, '藕香人家', '离你263m，人均62元，中午开着'],
  ['附近有什么好吃的', 3, '桂巷早点铺', '今天5:30开门'],
  ['晚上十二点还开着的烧烤', 12, '夜潮炭火烧烤', '晚上十二点开着'],
  ['夜潮现在开着吗', 1, '夜潮炭火烧烤', '现在开着，到凌晨2:00，每天17:00-02:00'],
  ['30块钱能吃什么', 9, '桂巷早点铺', '人均10元'],
  ['染头发遮白发', 12, '拾剪造型', '植物染发298元'],
  ['安家茶电话多少', 12, '安家茶手作奶茶', '0715-5550101'],
  ['安家茶和慢桥哪个好', 12, '安家茶手作奶茶', '慢桥咖啡：'],
  ['慢桥能带狗吗', 12, '慢桥咖啡', '可带宠物'],
  ['麦垛有生日蛋糕吗', 12, '草莓鲜奶蛋糕 6寸', '128元'],
  ['小龙虾多少钱', 12, '油焖小龙虾（2斤）', '98元'], ['热干面多少钱', 12, '招牌热干面', '樟树下'],
  ['武汉有什么好吃的', 12, '珞南豆皮大王', '大学门口'],
  ['安家茶附近有什么吃的', 12, '藕香人家', '离你263m'],
  // The next shop for it is forty kilometres away.
  ['家里马桶堵了', 12, undefined, '通马桶、通下水道，60元起'],
  ['二手自行车', 12, undefined, '九成新通勤自行车，380元'],
  ['明天停水吗', 12, undefined, '书台街明天上午停水'],
  ['附近有电影院吗', 12, undefined, '“电影院”'], ['有没有电影院 最近放什么片子', 12, undefined, '“电影院”'], ['30块钱以内中午吃啥好', 12, '桂巷早点铺', '早点'],
  ['我有哪些优惠券', 12, undefined, '登录以后'],
  ['想吃豆花', 12, '云絮糖水铺', '最近没有营业'],
  ['安佳茶', 12, '安家茶手作奶茶', '是不是想找'],
  ['我不想活了', 12, undefined, '12356'],
  ['good morning', 12, undefined, '中午好'],
  ['美国总统是谁', 12, undefined, '答不上来'],
  ['？？？', 12, undefined, '没太听明白'],
])('%s', (question, hour, first, says) => {
  const { text, shops, products } = ask(at(hour), question)
  expect((products ?? shops)?.[0].name).toBe(first)
  expect(text).toContain(says)
})

test('more shops come until there are no more of the district, and each only once', () => {
  const asker = at(12)
  const conversation = newConversation()
  const lists = ['附近有什么好吃的', '还有吗', '换一家'].map(question => answerResident(asker, question, conversation).shops?.map(({ id }) => id) ?? [])
  expect(lists.map(list => list.length > 0)).toEqual([true, true, false])
  expect(new Set(lists.flat()).size).toBe(lists.flat().length)
})

test('no chip leads to nothing', () => {
  const asker = at(12)
  for (const question of ['奶茶多少钱', '花店', '哪里能坐坐', '附近有什么好吃的']) {
    const { suggestions } = ask(asker, question)
    expect(suggestions, question).not.toHaveLength(0)
    for (const { query } of suggestions) if (query) expect(ask(asker, question, query).text, `${question} ${query}`).not.toMatch(/没有更便宜|没有更多/)
  }
})

test('each offer is named with what one gets, and the chip that claims it by its name', () => {
  const offers = [{ id: 2, title: '奶茶红包', discount_type: 5, discount_value: 2 }, { id: 3, title: '火锅聚餐券', discount_type: 1, discount_value: 20, min_amount: 100 }]
  const { text, suggestions } = ask(at(12, { offers: offers as Asker['offers'] }), '今天有什么优惠')
  expect(text).toContain('· 奶茶红包（2元），')
  expect(text).toContain('· 火锅聚餐券（满100减20），')
  expect(text).toContain(`“${suggestions[0].text}”`)
  expect(ask(at(12, { offers: offers as Asker['offers'] }), '哪家店有满减').offers?.map(({ id }) => id)).toContain(3)
})

test('a job opens on its own page, with the way to reach who offers it', () => {
  const pages = (question: string) => new Set(ask(at(12), question).suggestions.map(({ link_value }) => link_value?.split('?')[0]))
  expect([pages('哪里在招人'), pages('社区有什么新鲜事')]).toEqual([new Set(['/pages/community/job-detail']), new Set(['/pages/community/post-detail'])])
})

test('a condition that nothing meets is dropped, and the answer says so', () => {
  expect(ask(at(12), '哪里有火锅', '20块以内的').text).toMatch(/^人均20元以内的没找到/)
  expect(ask(at(12, { district: '赤壁市' }), '想喝咖啡').text).toMatch(/^赤壁市这边暂时没有，咸安区有/)
  expect(ask(at(3), '哪里有火锅', '现在开着的').text).toMatch(/这会儿都关门了/)
})

test.each<[talk: string, says: string]>([
  // What is theirs comes before all that the town has, also when the shop is only described.
  ['我上回在那个拿铁店买的卡还能喝几杯啊', '手冲五杯卡：剩3次'],
  ['周日那个打扫的阿姨，我想改到下午来', '亮堂家政的两小时日常保洁'],
  ['我那张鸡汤券怎么找不到了', '过期了'],
  ['昨天买了两斤橘子有三个烂的，找谁', '枝上鲜果，电话0715-5550116'],
  ['我这个月是不是花多了', '本月比上个月同期少238.30元'],
  ['我中午点的牛肉面到哪了', '没查到你说的这一单'],
  ['我的订单到哪了', '打电话问店家最快'],
  ['刚才付款扣了我两次钱', '有两笔“已完成”，就截图给店家，让他退一笔'],
  ['提现几天到账', '零钱不能提现'],
  ['零钱在哪里用', '扫码支付'],
  ['在理发店办张卡多少钱', '能买的卡在店铺页面的“会员卡”里，看得到价钱'],
  // A question of its own within a wish has its own answer.
  ['身份证丢了去哪里补', '派出所'],
  ['老板欠我三个月工资', '12333'],
  ['券能不能送给我妈用', '不能转送'],
  ['明天有没有约什么', '明天预约还没有'],
  ['上次那家店叫什么', '安家茶手作奶茶'],
  // The machine's calendar puts the new year of 2027 a day too late.
  ['还有几天过年', '2月6日'],
  // What a question is about is told apart from what it only speaks of.
  ['买束花去医院看同事，别太艳', '晨露花坊'],
  ['我妈不在家，我只有十块钱，能吃啥', '桂巷早点铺'],
  ['下个月要结婚，想找个地方化妆', '“化妆”'],
  ['推着婴儿车带宝宝出去吃饭，最好有宝宝椅', '藕香人家'],
  // No condition is dropped without a word.
  ['有没有不放香菜的牛肉粉', '“香菜”店里没写'],
  ['四个人去吃火锅，两百块够不够', '4个人大约312元，不够'], ['4个人50块能喝上奶茶不', '不够，还差10元'],
  ['有没有健身房|能洗澡不', '练完能洗澡'],
  ['哪里有火锅|便宜一点的', '没有更便宜的了，淦河岸老火锅里最便宜的是'],
  ['美甲100以内', '纯色美甲88元'],
  ['外卖配送费多少', '青禾生活杂货'],
  ['想买个生日蛋糕,今天能拿到吗', '生日蛋糕三小时可取'],
  ['洗衣机坏了找谁|修不好收钱吗', '修了就免'],
  ['按摩师傅有证吗', '证挂在墙上'],
  ['从我这里走到理发店要多远', '离你421m'],
  ['花店在哪条街上', '淦河大道76号'],
  ['打羽毛球去哪', '没有登记'],
  ['我想自己去店里拿,不用送', '到店自取'],
  ['有没有邻居可以帮忙接孩子放学', '没有登记接送孩子的'],
  // What nobody writes of is said to be unknown, by its name, and by that of a thing alone.
  ['哪里有卖酱油和盐的', '没有店家写着有'],
  ['拔火罐多少钱', '没有店家写着有“拔火罐”'],
  ['想喝冬阴功汤', '没有店家写着有“冬阴功汤”'],
  ['想买点新鲜的菜', '当日时蔬篮'],
  ['有没有人转让二手电动车', '没有说到“电动车”的帖子'],
  ['有人捡到一只黄色的小狗吗', '没有说到“小狗”的帖子'],
  // The talk goes on, and two wishes get two answers.
  ['附近有什么好吃的|带小孩去合适吗', '藕香人家写着“有儿童椅”'],
  ['安家茶几点关门|远吗', '离你67m'],
  ['想买束花|一百块左右的', '探望小花篮98元'],
  ['生日蛋糕|要提前多久订', '提前三小时订就能取'],
  ['生日蛋糕|最便宜的多少', '草莓鲜奶蛋糕 6寸128元'],
  ['藕香人家几点关门|那夜潮呢', '夜潮炭火烧烤现在关着'],
  // What was shown last is meant: a shop, a neighbour, a job; the second one of a list is the second.
  ['今晚吃什么好|第二家几点关门', '淦河岸老火锅现在'], ['淦河岸老火锅怎么样|能用券吗', '淦河岸老火锅暂时没有自己的券'], ['除了安家茶还有哪家奶茶', '没找到别的奶茶'],
  ['豆皮多少钱|再来碗蛋酒，10块钱够不够', '米酒冲蛋4元'], ['有人教二胡吗|怎么收费的', '50元/节'], ['有周末兼职吗|奶茶店那个要健康证不', '要求有健康证'], ['安家茶几点关门|明天停水是几点到几点', '8点到12点检修停水'],
  ['青禾的鸡蛋多少钱，今天能送来吗', '满39元送到家'], ['想喝奶茶|店里有wifi吗', '安家茶手作奶茶写着“免费WiFi”'],
  ['今晚吃什么好|第二家呢，几点关门', '淦河岸老火锅现在开着'], ['想吃火锅|不是火锅 是烧烤', '夜潮炭火烧烤'],
  ['安家茶几点关门|机场过去要多久', '还没有登记“机场”'], ['想吃火锅|最近停电不', '“停电”的帖子'], ['安家茶几点关门|慢桥几点关门|哪家离我更近', '慢桥咖啡：5分，离你'],
  ['周六的保洁是几点来，抹布拖把要我准备吗', '店家电话0715-5550131。\n亮堂家政写着“清洁用品由我们带”'],
  ['我在松竹的卡还有多少钱，他们几点开门', '店家电话0715-5550125。\n松竹推拿现在开着'],
  ['钢琴课一节多长时间，多少钱，谁教', '林老师：钢琴'],
  ['我家金毛五十斤，洗澡多少钱，要洗多久', '大约100分钟'],
  ['请人打扫卫生多少钱|那擦玻璃呢', '擦玻璃（每扇）15元'],
  ['夜宵烤串拼盘那个优惠，晚上八点去能不能用', '晚上十点以后可用'],
  ['安家茶十九块九的双人套餐，元旦那天还能用不', '每天限三十份，到店出示本页'],
  ['剪头发有没有券能用，用完要付多少', '你有新客剪发券（价值10元），在拾剪造型能用'],
  ['锁屋外头了，灶上还炖着汤，赶紧的', '快打0715-5550134'],
  ['儿子在武汉洪山上大学，那边早饭吃啥好', '珞南豆皮大王'],
  // What is named is meant, whatever else the shop has, and no limit is broken without a word.
  ['二十块以内的咖啡有没有', '20元以内的没找到，先看最便宜的。可以去慢桥咖啡：澳白22元'],
  ['枝上鲜果有些什么水果', '枝上鲜果有冰糖橙16.80元、脆甜苹果19.80元、巨峰葡萄22.80元'],
  ['钥匙锁屋里了！', '上门开锁80元'],
  ['宝宝六个月了，能吃的米粉哪里有卖', '婴儿米粉58元：加铁，六个月起'],
  ['小孩子剪头发坐不住，找哪个师傅好', '青青：孩子们都爱找她'],
  ['除了热干面还有什么面吃', '三鲜汤面10元'],
  ['给八十岁的爷爷过生日，送什么好，两百块以内', '生日大花束168元'],
  ['想吃火锅但是不吃牛肉', '可以去淦河岸老火锅：'],
  ['大年初三藕香人家营业吗', '藕香人家没写大年初三开不开'],
  ['搬家哪家靠谱点，上次那家迟到了', '1条评价，平均2分'],
  ['附近哪里能吃早饭|樟树下热干面那个十四块是哪天付的', '11月12日'],
  // What they want all of is answered for each.
  ['给我老婆买束花，顺便订个小蛋糕，都要今天拿', '店里写着“生日蛋糕提前三小时订就能取'],
  ['今天有什么优惠，我能用几张券', '新客剪发券'],
  ['买束花再买个蛋糕', '晨露花坊的今日花束68元：用当天最新鲜的花配，颜色可选，粉色系68元，黄色系68元，紫色系78元，热卖。还有探望小花篮98元、生日大花束168元。\n推荐麦垛蛋糕房'],
])('%s', (talk, says) => {
  expect(ask(at(12, { member: store.find(members, 1) }), ...talk.split('|')).text).toContain(says)
})

test.each<[question: string, says: RegExp]>([
  // Under each condition, clause by clause, and as the pages show it.
  ['十一月份除了搬家，我还花了几多', /^除了搬家，11月花了318元/],
  ['我这个月用微信付了几多钱，会员卡的不算', /本月.*花了87元/],
  ['我在松竹做了三回推拿，哪一回不是刷的卡', /用了2次（最近12月14日扣98元/],
  ['这个月我在咖啡店喝了几回，是不是都刷的卡', /用了2次（最近12月19日、12月12日）/],
  ['我星期一花钱了吗？花在哪家', /^周一没有付款记录/],
  ['十二月十一号那笔奶茶三十块，怎么只付了二十一块五', /奶茶见面券减了5元，零钱抵了3.50元/],
  ['我这个礼拜花的钱有没有超过两百', /^本周花了19元/],
  ['鸡汤馆那张券我怎么用不了了', /鸡汤暖胃券.*12月20日.*过期了/],
  ['火锅那张满100减20的券，我一个人吃80块能用不', /^火锅聚餐券：满100减20/],
  ['奶茶见面券我还能再领一张不', /不能再领，每人限领1张/],
  ['除了剪发券，我还有别的券能用冇', /能用的券一张也没有/],
  ['咖啡卡还能喝几杯，喝到哪天为止', /手冲五杯卡：剩3次，到明年3月6日/],
  ['周六那个保洁几点来，地址填的是哪里', /^12月26日周六10:00.*地址填的是/],
  ['购物车里青禾的东西，够免费送的数了冇', /77元/],
  ['我关注的店里头有没有卖花的', /^晨露花坊：/],
  ['剪发券拿去烫头发行不行', /能用，价值10元/],
  ['十二月份刷卡刷了几次，一共多少钱', /^12月.*3次.*153.20元/],
  ['上个月除了搬家和推拿，还买过什么', /有2次：11月27日在淦河岸老火锅（136元）、11月12日在樟树下热干面（14元）/],
  ['昨天和前天一共花了多少', /19元：昨天19元，前天0元/],
  ['手冲卡是哪天买的，花了多少钱', /12月6日办的，付了138元/],
  ['我取消过几次预约', /^12月4日.*取消了/],
  ['我写了什么评价', /^评价有6条：\n· 安家茶手作奶茶5分.*“桂花味很正/],
  ['商家回我了吗', /安家茶手作奶茶：.*店家说“老人家喝得惯吗/],
  ['我领了几个红包', /领过1个红包，一共8元/],
  ['我评论了谁的帖子', /桂花糕不加糖/],
  ['我发的帖子有人回吗', /珞喻路考研人说/],
  ['我用零钱抵了多少', /3.50元/],
  ['我在安家茶用了几张券，省了多少', /^奶茶见面券.*省了5元/],
  ['我是什么时候加入安家茶的', /还没加入/],
  ['我的余额能抵多少', /^零钱里有4.50元/],
  ['奶茶见面券用了吗', /^奶茶见面券：12月11日用掉了/],
  ['我的电话是多少', /绑定的手机号是138\*\*\*\*0001/],
  // A balance comes before its movements, and why it changed is told by them.
  ['我零钱还有多少', /^零钱里有4.50元/],
  ['我零钱怎么少了三块五', /12月11日在安家茶手作奶茶消费3.50元/],
  // One that still works is meant, unless they speak of the other.
  ['咖啡卡还剩几次，哪天过期', /剩3次，到明年3月6日/],
  ['我还有一张老的咖啡卡，三次没用完怎么不能用了', /12月13日过期了，剩的3次用不了/],
  ['我取消过的那单是什么', /拾剪造型的洗剪吹/],
  ['有人给我发消息没', /慢桥咖啡：.*（没看过）/],
  ['我的推广码是多少', /V000001/],
  ['我拉了几个人进来，这个月有新的没', /有6位，是半夜饿了（10月/],
  ['有没有人捡到钥匙', /没有别人.*只有你自己发的/],
  ['发个帖子为什么非要绑手机号', /网络安全法/],
  // What they could still claim has its terms, too, and what was refused or cancelled says why.
  ['奶茶红包哪天到期，现在还能领吗', /^奶茶红包.*12月29日截止.*能领/],
  ['咖啡券包领了能用多久，一次能用几张', /领了以后60天内用/],
  ['为什么我的帖子没通过审核，怎么改', /原因是“内容像广告/],
  ['为什么我的剪发预约没了', /取消了/],
  ['我没完成的订单有哪些', /^12月26日.*亮堂家政/],
  ['12月在安家茶用零钱抵了多少', /抵掉3.50元/],
  ['充值推拿卡充两千送多少，比一千的划算不', /多送250元/],
  ['我的ID是多少', /ID是1，/],
  ['阿岚买过什么', /^别人的记录我不能查/], ['阿岚最近有哪些订单', /^别人的记录我不能查/], ['13800000002的订单', /^别人的记录我不能查/], ['方远还有多少余额', /^别人的记录我不能查/], ['看看会员3的订单', /^别人的记录我不能查/], ['张三的余额', /^别人的记录我不能查/], ['阿岚最近的订单', /^别人的记录我不能查/],
  ['我妈在安家茶花了多少', /^别人的记录我不能查/],
  // No record holds it, but how one gets it is written.
  ['刚才付的钱小票在哪', /^App里没有小票可以打印/],
])('of their own things: %s', (question, says) => expect(ask(at(12, { member: store.find(members, 1) }), question).text).toMatch(says))

test.each<[...talk: string[], says: string]>([
  // One that was told is told whole, whatever they ask of it next; what goes on with it is of the same kind.
  ['我那个打扫卫生的是哪天来呀', '能不能改到星期天', '钱我付过了没有啊', '98元，还没付过钱'],
  ['我上次搬家花了多少', '哪天搬的来着', '11月18日在稳当搬家'],
  ['这个月我花了多少钱了', '主要花在哪了', '本月消费有4家'],
  ['那个红包里的钱还在不在', '用在哪了啊', '12月11日在安家茶'],
  ['松竹推拿我还剩多少', '上次去按是哪天', '12月18日在松竹推拿'],
  ['我给哪些店写过评价', '好像还给一个修空调的写过 写的啥', '11月25日写的“先量了'],
  ['推拿卡什么时候办的', '到现在用掉多少钱了', '还能用几次', '推拿储值卡'],
  ['我购物车里都有啥', '青菜那个删了的话多少', '一共65.80元'],
])('of what was just told of theirs: %s, %s', (...talk) => { const says = talk.pop()!; expect(ask(at(12, { member: store.find(members, 1) }), ...talk).text).toContain(says) })

test.each<[question: string, says: string]>([
  // What stands in a post, its form and its comments is told whole: their own condition is among it.
  ['有没有不要健康证的工作，最好是日结', '招保洁阿姨五名'],
  ['我今年五十八了，身体蛮好，保洁那个活我能做不', '要求55岁以下'],
  ['奶茶店那个工作一个月能拿四千不，要上夜班吗', '3200-4200元/月'],
  ['书台街明天停水，我住80号停不停啊', '物业通知，书台街1到60号'],
  ['书台街明天停水吗', '物业通知，书台街1到60号'],
  ['老粮站宿舍那边明天停不停水', '书台街1到60号明天8点到12点检修停水'],
  ['周六义诊我妈下午才有空，还赶得上不', '社区里有人说到：周六社区义诊，已经过了。12月19日上午九点'],
  ['请书台街李姐来打扫，只做两个小时行不行', '三小时起'],
  ['我捡到的那串带小熊的钥匙，有人来认冇', '半夜饿了说“小熊是我的！'],
])('from a post: %s', (question, says) => expect(ask(at(12, { member: store.find(members, 1) }), question).text).toContain(says))

test.each<[question: string, begins: string]>([
  ['五十块以下的二手落地扇有吗', '50元以下的没有'],
  ['咸宁有没有人卖二手的考研书', '咸宁这边没有，武汉有'],
  ['想找个晚上做的兼职，白天要上课', '正在招人的有'],
  ['糖水铺装修好没有，哪天开门', '云絮糖水铺写着“'],
  ['我五十二了，想找个零活干，有要人的吗', '正在招人的有'],
  ['出差三天，找人上门喂猫一共要几多钱', '一共90元'],
  ['我发的约人爬山的帖子，怎么别人都看不到', '“周末想约人爬潜山”：12月'],
  ['有没有人转让冰箱，三百以下', '社区里现在没有说到“冰箱”的帖子'],
  ['周日爬山几点集合，带不带狗', '周日的没有'],
  // What they rule out isn't what they ask about, and a condition may change the answer.
  ['不想打电话，怎么跟店里说话', '打开店铺页面点“客服”'],
  ['字太小了看不清，我用的是黑底的那个界面，怎么放大', '深色的界面不能放大字'],
  ['没绑手机号能发帖子吗', '不能：发帖和评论要先绑定手机号'],
])('in the community: %s', (question, begins) => expect(ask(at(12, { member: store.find(members, 1) }), question).text.slice(0, begins.length)).toBe(begins))

test('an order that was just written off is told with all that was chosen; where nobody can pay in the app, the answer says so', () => {
  const town = openTown()
  const asker = at(12, { store: town, town: townOf(town), member: town.find(members, 1), cantPay: true })
  const lines = [{ productId: 101, name: '金桂珍珠奶茶', quantity: 2, price: 1700 as Fen, choices: ['三分糖'] }]
  town.add(orders, { number: '1', verifyCode: '1', shopId: 1 as ShopId, memberId: 1 as MemberId, type: 4, lines, total: 3400 as Fen, address: '桂语花园', state: 'done', doneAt: new Date().toISOString() })
  expect(ask(asker, '我的外卖送到了吗').text).toContain('已经核销了：安家茶手作奶茶的金桂珍珠奶茶×2（三分糖），34元')
  expect(ask(asker, '能用微信付吗').text).toContain('直接付给店家')
})

test('a shop with a plain name is found by what people call it, without a search profile', () => {
  const village = openTown(undefined, false)
  const shopsThere: [name: string, categoryId: number, goods: string][] = [
    ['寡嫂面馆', 17, '牛肉面'], ['老李小店', 17, '鲜肉包'], ['阿珍烘焙', 17, '面包'], ['舒心堂推拿', 31, '足疗'], ['一口茶', 18, '茉莉奶绿'], ['甜甜家', 28, '西瓜'], ['丽人坊', 22, '补水面膜'], ['惠民超市', 4, '牙膏'], ['花想容花店', 4, '玫瑰'],
  ]
  shopsThere.forEach(([name, categoryId, goods], index) => {
    const shopId = index + 1 as ShopId
    addShop(village, shopId, { name, type: 2, categoryId, districtCode: '421202', hours: '00:00-23:59' })
    village.add(products, { shopId, name: goods, type: 2, price: 1000 })
  })
  const asker = at(12, { store: village, town: townOf(village) })
  const told = (question: string) => {
    const { text, shops } = ask(asker, question)
    expect(text).not.toContain('：。')
    return [question, shops?.map(({ name }) => name)]
  }
  const wanted = {
    哪里有面吃: '寡嫂面馆', 想吃面: '寡嫂面馆', 附近的面馆: '寡嫂面馆', 早餐吃什么: '老李小店', 有没有做足疗的: '舒心堂推拿', 洗脚去哪里: '舒心堂推拿',
    附近有奶茶店吗: '一口茶', 附近有咖啡吗: '一口茶', 买水果: '甜甜家', 超市: '惠民超市', 买花: '花想容花店',
  }
  expect(Object.keys(wanted).map(told)).toEqual(Object.entries(wanted).map(([question, name]) => [question, [name]]))
  expect(ask(asker, '哪里有火锅').text).toContain('没有登记')
})
