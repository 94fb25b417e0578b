/** The adviser answers from the shop's records what merchants plainly ask, leads to pages, and says what they can't. */
import { readFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { quotaOf, useAi } from '../../billing/ai-usage/quota'
import { aiUses } from '../../billing/ai-usage/tables'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import { members } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../../sales/orders/tables'
import { payments } from '../../sales/payments/tables'
import { lookUp } from '../records/look-up'
import type { Turn } from '../talk/turn'
import { answerInPieces, answerMerchant } from './answer-merchant'
import { tellFigures } from './figures'
import { fixed } from './fixed'
import { values } from './fixed/filled'
import { abilities, isHelp, listener, type Name } from './hearing'
import { Question } from './question'
import { records } from './records'
import { tablesOf } from './tables'
import { places } from './ways/app'

const SHOP = 1
let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

/** Over a connection of its own: one that was kept while a test reckoned for seconds is closed by then. */
async function post(path: string, body: object) {
  const headers = { 'Content-Type': 'application/json', Connection: 'close', token: backend.tokens.issue({ kind: 'merchant', id: 1 }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  return response.json() as Promise<{ status: number; data: { answer: string } }>
}

/** The last question's answer, after a talk. */
const ask = (...questions: string[]) => {
  const { store } = backend
  const talk: Turn[] = []
  for (const question of questions) talk.push({ question, answer: answerMerchant({ store, shop: store.find(shops, SHOP)!, question }, talk).text })
  return talk.at(-1)!.answer
}
const asked = async (question: string) => (await post('merchant/ai-ask', { question })).data.answer

test.each([
  ['今天来了几个新会员？', '入会的会员'], ['昨天收了多少钱', '昨天收款'], ['第三季度营业额', '第三季度'], ['这周和上周比怎么样', '上周'], ['最近哪个商品卖得最好？', '金桂珍珠奶茶'],
  ['珍珠奶茶卖了几杯', '金桂珍珠奶茶到现在卖了60份'], ['消费最多的VIP是谁？', '花得最多的是'], ['沉睡会员怎么唤醒？', '精准营销'], ['老徐最近来过没', /早起的老徐（尾号\d{4}）上次来是/], ['会员健康度怎么样？', '分'],
  ['AI巡航转化效果如何？', '自动巡航'], ['今天来了几个新会员？本周营收多少？', /入会的会员.*本周收款/],
  // A "how do I" is never answered with a count, and what no page does is said.
  ['怎么发优惠券', '创建优惠券'], ['怎么把店关两天', '没有“休息中”的开关'], ['差评能删掉吗', '评价不能删'],
  // An answer holds what was asked: the day, the product, the person, the yes or no.
  ['青禾有几个员工', '别家卖多少我看不到'], ['上周六怎么那么冷清', '上周六收款'], ['周六和周日一共收了多少', '一共'], ['小丸子是不是该下了', '可以下'], ['我想把柠檬茶涨一块钱行不行', '涨一成以内'], ['阿澄的手机号多少', '13800000021'], ['隔壁一天卖多少杯', '别家卖多少我看不到'], ['隔壁店昨天营业额多少', '别家卖多少我看不到'], ['青禾生活杂货有多少会员', '别家卖多少我看不到'],
  ['想搞个第二杯半价怎么设置', '7.5折'], ['珍珠煮完了先别让人点', '点“下架”'], ['店里的封面照片怎么换', '店铺封面'],
  ['能不能改价格', '可以，在商户中心'], ['怎么知道有人下单了', '没有提醒声'], ['员工推广在哪里', '“常用功能”里'], ['积分怎么弄', '没有本店的积分'], ['洗剪吹从30涨到35行不行', '涨一成以内'],
  // A text is about what they name, and has the form of what it is for.
  ['给我写个朋友圈文案', '金桂珍珠奶茶'], ['写个通知，明天停水不营业', '各位客人：明天停水不营业'], ['写个招聘，洗碗工，三千二', '招人：洗碗工，三千二'], ['写一条中秋节的祝福短信', '中秋节快乐'], ['红枣姜茶想个名字', '老街__'],
  // It tells the figure that was asked, of those days, and nothing else.
  ['昨天几单', /^昨天\d+笔/], ['近7天营业额', /^近7天收款/], ['最近哪款涨得快', /^到现在卖得最好的是/], ['哪天收得最少', /最少的是.*周.（.*元）/], ['支付宝收了多少钱', /^近30天支付宝[^微]*$/], ['谁花得最多', '花得最多的是'], ['卡里余额总共多少', /2851元/],
  ['有哪些会员从没消费过', /有\d+位：/], ['中午还是晚上生意好', /^近30天晚上多.*中午.*晚上/], ['今天到现在比昨天这个时候多还是少呀', /^[是没]?[的有]?，?今天到现在比昨天这个时候/], ['对比一下这两个月', /^本月比上个月/], ['今年能赚到三十万吗', /够不到.*年底/],
  // Yes or no comes first, and who asks why hears what the records know of it.
  ['今天有没有超过五百的单子', '没有'], ['营业额下降了吗', /^(是的|没有)，/], ['周一怎么掉这么多', /^为什么，记录里看不出来.*周一收款/],
  ['35号卖了多少', '收款'],
  // What they wrote down for their customers, days without their like and cards without money don't answer them.
  ['刚才那单要退款，怎么退', '微信转账'], ['这周比上周生意好吗', /本周|今天到现在比/], ['下雨天生意是不是差一些', 'App没有记'], ['谁来我店里最多', /^到现在来得最多的是/], ['新人券什么时候到期', '天内有效'], ['有多少人办了会员卡', /^22位/], ['水果茶和奶茶哪个卖得好', /^奶茶多/],
  // A kind is less than all, a price no number of pieces, and a sum may be said in words.
  ['什么奶茶卖得最好', /^奶茶里，到现在卖得最好的是金桂珍珠奶茶[^橙柠]*$/], ['珍珠奶茶卖多少钱', /售价15元。/], ['有没有收到一笔八百八十八块五的', /888.5元的收款一笔也没有/], ['明天下午三点有人约吗', '明天下午三点'], ['好评率多少', /^占80%：好评4条/],
  // How one reckons is told, not the sum.
  ['充100送20划算吗', '用客人付的除以拿到的'], ['成本六块卖十五，房租四千五，一天要卖几杯才够', '除以'],
  // Who asks whether they should hears a judgement from the shop's figures, not the way to do it.
  ['要不要发几张券试试', /^可以发.*券用掉\d+张/], ['找个帮手划得来吗', /近30天收款.*工钱/], ['怎么多赚点', /1\. .*2\. .*3\. /s], ['六一给小孩弄点什么优惠', '搭成一份套餐'], ['热天推什么好', '天热卖清爽、冰的'],
  ['写个新品的广告', '金桂珍珠奶茶，15元'], ['客人夸我们，帮我回一句话', '谢谢您特意来夸'], ['客人说等太久了，帮我回一句', '让您久等了，实在抱歉'], ['提现扣手续费不', '没有提现费'],
  // Who never joined still bought something, and orders are written off like coupons.
  ['小安花了多少钱', /小安付的收款44元，共2笔/], ['老徐这个月花了多少', '本月花了'], ['今天核销了几单', /^今天核销/], ['今天划卡多少钱', /^今天用卡/],
  // The app's own buttons ask these.
  ['分析最近7天的经营趋势', /^近7天：(\n· .*（\d+元）){7}/], ['生意Marrowind的17条巡航规则分别是什么？怎么配置？', /生日关怀.*“设置”/],
  // Neither is a guess.
  ['明天会下雨吗', '天气我看不到'], ['隔壁老板姓什么', '帮不上'], ['店里着火了', '119'], ['？', '答不上来'], ['！！……', '答不上来'], ['呜哩哇啦券', '可以这样问'],
])('%s', (question, says) => expect(ask(question)).toMatch(says))

test('what an answer asks of the records, they understand', () => {
  const shop = backend.store.find(shops, SHOP)!
  const texts = [...fixed.topics.values()].flatMap(({ answers }) => Object.values(answers)).filter(answer => typeof answer === 'string')
  const asked = new Set(texts.flatMap(text => Array.from(text.matchAll(/\{(.+?)\}/g), ([, question]) => question.replace('员工名', '小桃'))).filter(question => !(question in values)))
  expect(asked.size).toBeGreaterThan(5)
  expect([...asked].filter(words => tellFigures({ store: backend.store, shop, words }).explained < 0.7)).toEqual([])
})

test('what is offered to who isn’t understood gets its own answer', () => {
  const shop = backend.store.find(shops, SHOP)!
  const isOwn = (name: Name, by: string) => by === name || name in records && by in records
  const named = (text: string) => text.replace('客人名', '小满').replace('商品名', '珍珠奶茶')
  const told = (Object.keys(abilities) as Name[]).filter(isHelp).map(name => ({ name, by: answerMerchant({ store: backend.store, shop, question: named(listener.offer(name)) }, []).by }))
  expect(told.filter(({ name, by }) => !isOwn(name, by))).toEqual([])
})

test('of two members with one name the one who was told is meant', () => {
  const shop = backend.store.find(shops, SHOP)!
  const asked = '谁花钱最多'
  const { text } = answerMerchant({ store: backend.store, shop, question: asked }, [])
  const [first] = /是([^（]+（尾号\d{4}）)/.exec(text)!.slice(1)
  expect(answerMerchant({ store: backend.store, shop, question: '他办过卡没' }, [{ question: asked, answer: text }]).text).toMatch(new RegExp(`^[^；]*${first}[^；]*$`))
})

test('a page stands where they say', () => {
  const pages = ['merchant/ai-manager/ways.ts', 'ai-member/command-center.vue'].map(name => readFileSync(new URL(`../../../src/pages/${name}`, import.meta.url), 'utf8')).join('')
  expect(Object.values(places).flat().filter(name => !pages.includes(`'${name}'`))).toEqual([])
})

test('where the center begins with cards, the way goes around the tiles that it lacks', () => {
  const shop = backend.store.first(shops, { industryCode: 'massage' })!
  const { text } = answerMerchant({ store: backend.store, shop, question: '在哪看预约' }, [])
  expect(text).toMatch(/^用员工账号登录，点“订单核销”/)
})

test.each([
  ['forecast', '多久能收到一万', '近30天没有收款'], ['busyTimes', '一周哪天最忙', '一笔也没有'], ['daily', '前年每天多少', '前年收款一笔也没有'], ['daily', '最近每天多少', '一笔也没有'],
] as const)('a shop that was never paid hears so: %s', (name, question, says) => {
  const { store } = backend
  const shop = store.kept(shops).find(({ id }) => !store.has(payments, { shopId: id }))!
  expect(abilities[name].answer(new Question(store, shop, question))).toContain(says)
})

test('who names only a time, or only how, goes on with what they asked before', () => {
  expect(ask('今天卖了多少钱', '那昨天呢')).toContain('昨天收款')
  expect(ask('哪个商品卖得最好', '最差的呢')).toContain('卖得最少')
  expect(ask('珍珠奶茶这个月卖了几杯', '上个月呢')).toContain('金桂珍珠奶茶上个月')
  expect(ask('老徐来过几次', '他喜欢喝什么')).toMatch(/早起的老徐.*买得最多的是/)
  expect(ask('昨天收了多少', '比前天多还是少')).toMatch(/^昨天比前天/)
  expect(ask('中午忙不忙', '晚上呢')).toMatch(/：近30天晚上/)
  expect(ask('柠檬茶卖了多少', '还有货吗')).toContain('手打柠檬茶')
  expect(ask('昨天来了多少人', '里面有几个是会员')).toMatch(/^昨天是会员的客人有11位/)
  expect(ask('我要搞个充一百送二十的，划不划算', '好那在哪里设')).toContain('充值方案')
})

test('them, that day and that thing are those of whom the last answer told', async () => {
  const after = async (asked: string, answer: string, question: string) => (await post('merchant/ai-ask', { question, history: [{ role: 'user', content: asked }, { role: 'assistant', content: answer }, { role: 'user', content: question }] })).data.answer
  expect(await after('谁消费最多', '消费最多的是早起的老徐（90次，1854元），后面是会做饭的小满。', '他有卡吗')).toMatch(/会员卡/)
  expect(await after('哪天收得最多', '近30天最多的是12月20日周日（802元）。', '那天几单')).toMatch(/12月20日\d+笔/)
  expect(await after('什么卖得最好', '卖得最好的是金桂珍珠奶茶（64份）、手打柠檬茶（13份）。', '它还有货吗')).toContain('金桂珍珠奶茶')
})

test('a product that was deleted is no other one', () => {
  const { store } = backend
  store.add(products, { shopId: SHOP, type: 4, name: '银桂奶茶', price: 1700, sales: 60, onSale: false, deletedAt: new Date().toISOString() })
  expect(ask('银桂奶茶卖了几杯')).toContain('银桂奶茶（删除了）到现在卖了60份')
})

test('a booking is told with how much of what, and for how many people', () => {
  const { store } = backend
  store.add(orders, {
    shopId: SHOP, memberId: 1, type: 4, number: '1', verifyCode: '1', total: 3600, people: 3, day: '2026-12-29', time: '18:30',
    lines: [{ productId: 103, name: '抹茶芋圆奶茶', choices: ['少糖'], price: 1800, quantity: 2 }],
  })
  expect(ask('12月29号有人约吗')).toMatch(/抹茶芋圆奶茶×2（少糖）.*3人/)
})

test('where somebody lives, and their number, is told until their order is done, to a language model too', async () => {
  const { store } = backend
  const contact = { phone: '13711112222', address: '书院巷7号', remark: '3栋502少糖' }
  const lines = [{ productId: 103, name: '抹茶芋圆奶茶', choices: [], price: 1800, quantity: 1 }]
  const { id } = store.add(orders, { shopId: SHOP, memberId: 2, type: 4, lines, total: 1800, ...contact, number: '2', verifyCode: '2' })
  const name = store.find(members, 2)!.nickname
  const questions = ['电话多少', '送到哪里', '是少糖吗'].map(asked => `${name}今天下的订单${asked}`)
  const told = async () => {
    const sources = tablesOf(store, store.find(shops, SHOP)!, '')
    const found = await Promise.all(['orders', 'due', 'members'].map(table => lookUp(sources, { table, words: name }, '2026-01-01')))
    return [questions.map(question => ask(question)).join(), JSON.stringify(found)]
  }
  for (const text of await told()) expect(text).toMatch(/13711112222.*书院巷7号.*少糖/s)
  for (const state of ['done', 'cancelled'] as const) {
    store.change(orders, id, { state })
    expect((await told()).join()).not.toMatch(/13711112222|书院巷|502|(?<!没)有，.{0,20}少糖/)
  }
})

test('whoever calls themselves like a word of every question hides no figures', () => {
  const { store } = backend
  const questions = ['今天收款多少', '昨天收了多少', '今天来了几个客人', '有几个差评', '有多少会员']
  const { nickname } = store.find(members, 41)!
  const before = questions.map(question => ask(question))
  for (const name of ['收款', '今天', '昨天', '客人', '差评', '多少']) {
    store.change(members, 41, { nickname: name })
    expect(questions.map(question => ask(question)), name).toEqual(before)
  }
  store.change(members, 41, { nickname })
})

test('who wants a text otherwise gets another one', () => {
  const first = ask('写句柠檬茶的广告')
  const second = ask('写句柠檬茶的广告', '再短点')
  expect(second).toContain('手打柠檬茶')
  expect(second.length).toBeLessThan(first.length)
})

test('who isn’t understood sees what can be asked', () => {
  expect(ask('我想明年再开一家分店，你觉得行不行')).toContain('别一步到位')
  expect(ask('那个蓝色的是不是比昨晚更圆')).toMatch(/可以这样问：(\n· .+){3}$/)
})

test('a question without end holds nobody up', async () => {
  const begun = process.cpuUsage()
  for (const endless of ['一'.repeat(5000), 'ab '.repeat(1600)]) await post('merchant/ai-ask', { question: endless, history: Array(1000).fill({ role: 'user', content: endless.slice(0, 150) }) })
  expect(process.cpuUsage(begun).user).toBeLessThan(3e6)
})

test('a talk of many short clauses is heard in few steps: others wait meanwhile', () => {
  const steps = vi.spyOn(listener, 'hear')
  ask(...Array<string>(5).fill('谁，买的，多少？'.repeat(25)))
  expect(steps.mock.calls.length).toBeLessThan(100)
  steps.mockRestore()
})

test('an answer that pauses for others is the same', async () => {
  const { store } = backend
  // Whatever is looked up seems to take long.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => clock.mock.calls.length * 100)
  for (const question of ['今年有多少客人晚上来过', '上个月谁花得最多，他电话多少', '昨天收了多少？怎么发优惠券？']) {
    const asked = { store, shop: store.find(shops, SHOP)!, question }
    let others = 0
    const answer = answerInPieces(asked, [])
    const count = setInterval(() => { others++ })
    expect(await answer).toEqual(answerMerchant(asked, []))
    clearInterval(count)
    expect(others).toBeGreaterThan(1)
  }
  clock.mockRestore()
})

test('what they can’t answer costs nothing, and they themselves say when the month’s questions are used up', async () => {
  const { store } = backend
  store.remove(aiUses, { shopId: SHOP })
  const left = () => quotaOf(store, SHOP, 'ai_chat').remaining
  const before = left()
  await asked('股票怎么样')
  expect(left()).toBe(before)
  await asked('营业额')
  expect(left()).toBe(before - 1)
  while (left()) useAi(store, SHOP, 'chat')
  for (const path of ['merchant/ai-ask', 'agent/ask']) expect(await post(path, { question: '营业额' })).toMatchObject({ status: 1, data: { answer: expect.stringContaining('额度已用完') as string } })
  expect(await asked('店里着火了')).toContain('119')
  store.remove(aiUses, { shopId: SHOP })
})

test('an entry in the shop’s knowledge answers what it is about, and no question of figures', async () => {
  await post('knowledge/save', { title: '会员卡', content: '会员卡可以转赠。', category: 'rule' })
  await post('knowledge/save', { title: '会员', content: '会员日是每月八号。', category: 'rule' })
  expect(ask('今天来了几个新会员？')).toContain('入会的会员')
  expect(ask('会员卡能给别人吗')).toContain('转赠')
  await post('knowledge/save', { title: '停车', content: '后院有六个车位。', category: 'rule' })
  expect(ask('客人问停车怎么办')).toContain('六个车位')
})
