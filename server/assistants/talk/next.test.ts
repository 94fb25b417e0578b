/** What people say next, after a shop, a thing, a neighbour and a job, and what merchants do: each gets what it asks, and no more. */
import { expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { members } from '../../identity/accounts/tables'
import { openTown } from '../../runtime/town'
import { answerMerchant } from '../adviser/answer-merchant'
import { answerResident } from '../assistant/answer-resident'
import { newConversation } from '../assistant/conversations'
import { townOf } from '../assistant/find/town'
import type { Turn } from './turn'

const store = openTown()
const asker = { store, town: townOf(store), now: new Date(2026, 11, 22, 12, 15), place: { latitude: 29.8531, longitude: 114.3220 }, district: '咸安区', offers: [], member: store.find(members, 1) }
const shop = store.find(shops, 1)!

const UNWRITTEN = /^这一点.*没写明，打电话问[^\n]*$/
const NO_MORE = /^就这些了/

const next = ['便宜一点的', '换一家', '还有别的吗', '多少钱', '几点关门', '远吗', '在哪里', '电话', '能停车吗', '能送到家吗', '怎么预约', '有券吗', '明天开门吗']
/** A post is short: all of it is told. */
const whole = (of: RegExp) => next.slice(3).map(() => of)
test.each<[first: string, ...says: (string | RegExp)[]]>([
  ['淦河岸老火锅怎么样', '没找到别的火锅', '没找到别的火锅', '没找到别的火锅', '人均78元', '到23:30', '离你440m', '滨河东街66号', '0715-5550103', '停车两小时内免费', UNWRITTEN, '点最下面的按钮就能预约', '暂时没有自己的券', '明天开门，每天11:00-23:30'],
  ['附近有什么好吃的', '最省钱的是桂巷早点铺', '还有', '还有', '人均62元', '到21:00', '离你263m', '书台街45号', '0715-5550106', UNWRITTEN, UNWRITTEN, '点最下面的按钮就能预约', '暂时没有自己的券', '明天开门，每天10:30-21:00'],
  ['想买束花', '没有更便宜的了', NO_MORE, NO_MORE, '今日花束68元', '到20:30', '离你254m', '淦河大道76号', '0715-5550120', UNWRITTEN, '城区两小时送到', '就能下单', '暂时没有自己的券', '明天开门，每天08:30-20:30'],
  ['有人教二胡吗', '没有更便宜的了', NO_MORE, NO_MORE, ...whole(/^二胡、葫芦丝入门，50元\/节，贺胜路社区活动室。周二周四上午，.*老陈：13800001112。$/)],
  ['哪里在招人', '没有更便宜的了', NO_MORE, NO_MORE, ...whole(/^招奶茶店早班店员，安家茶手作奶茶，3200-4200元\/月，淦河大道118号。早上九点到下午五点，.*包午饭。.*阿岚：13800000002。$/)],
])('after %s', (first, ...says) => {
  const told = next.map(question => {
    const talk = newConversation()
    answerResident(asker, first, talk)
    return answerResident(asker, question, talk).text
  })
  expect(told).toEqual(says.map(one => typeof one === 'string' ? expect.stringContaining(one) as string : expect.stringMatching(one) as string))
  expect(Math.max(...told.map(({ length }) => length))).toBeLessThan(200)
})

test.each<[...talk: string[], says: string | RegExp]>([
  ['附近有什么好吃的', '那第二家呢', /^桂巷早点铺：/], ['想喝奶茶', '第二家在哪', /^就这些了/], ['附近有什么好吃的', '第三家几点关门', /^淦河岸老火锅.*23:30/], ['附近有什么好吃的', '贵一点的', '淦河岸老火锅'], ['附近有什么好吃的', '不要这么贵的', '桂巷早点铺'],
  ['买袋米', '有贵一点的吗', '最贵的是双溪新米39元'], ['想喝奶茶', '有没有贵一点的', '最贵的是满杯橙橙茶19元'], ['想买束花', '贵一点的', '生日大花束168元'],
  ['安家茶有什么喝的', '最贵的是哪个', '最贵的是满杯橙橙茶19元'], ['安家茶有什么喝的', '最贵的是哪个', '那最便宜的呢', '最便宜的是手打柠檬茶14元'], ['安家茶有什么喝的', '最便宜的理发店在哪', '拾剪造型'],
  // What was told is meant by what they say of it, and a thing of which nothing was told is looked for.
  ['晚上想带朋友去泡脚', '六个人有包间吗', /^泉里足浴/], ['我妈一个人去医院，有没有人能陪', '半天多少钱', /35元/], ['一份鸡汤多少钱', '整只鸡的要不要提前订', '整鸡需提前两小时'],
  ['附近有什么好吃的', '藕香人家几点关门', '火锅那家能停车吗', /^淦河岸老火锅.*停车/], ['晚上想带朋友去泡脚', '附近有打印店没', /打印/],
  ['一份鸡汤多少钱', '36的那个够两个人喝吗', '一到两人份'], ['青禾的鸡蛋多少钱', '28是多少个', '15枚28元'], ['想买个奶瓶', '我要买衣服 不是奶瓶', '素织衣舍'], ['淦河岸老火锅能停车不', '要是停超过两小时呢', '停车两小时内免费'],
  ['我还有啥券没用', '这张怎么用 要先预约吗', '新客剪发券'], ['附近有什么好吃的', '奶茶红包只能在安家茶用吗', '哪家店都能用'], ['红包只能在发的那家店用吗', '领到的红包就是零钱'], ['附近有什么好吃的', '下雨了不想出门，送点水果来', '枝上鲜果'], ['附近有什么好吃的', '不想吃火锅', /^(?!.*火锅)/],
])('a resident: %s, %s', (...talk) => {
  const says = talk.pop()!
  const begun = newConversation()
  const told = (talk as string[]).map(question => answerResident(asker, question, begun).text).at(-1)!
  expect(told).toMatch(says)
})

test('each button that an answer shows is understood', () => {
  for (const first of ['附近有什么好吃的', '推荐附近好店', '今天有什么优惠', '奶茶多少钱', '想买束花', '找师傅上门', '我有哪些优惠券', '有人教二胡吗', '呜哩哇啦']) {
    const begun = newConversation()
    for (const { query } of answerResident(asker, first, begun).suggestions) {
      if (query) expect(answerResident(asker, query, { ...begun }).isUnclear, `${first}: ${query}`).toBeUndefined()
    }
  }
})

test.each<[...talk: string[], says: string | RegExp]>([
  ['今天收了多少', '那昨天呢', /^昨天收款/], ['昨天收了多少', '上个月呢', /^上个月收款/], ['这周收了多少', '跟上周比呢', /^本周比上周/], ['昨天收了多少', '只要微信的', /^昨天微信收款/], ['昨天收了多少', '谁买的', /^昨天收款有\d+位/],
  ['珍珠奶茶卖了几杯', '那昨天呢', /^金桂珍珠奶茶昨天卖了/], ['珍珠奶茶卖了几杯', '谁买的', /^买过金桂珍珠奶茶的会员有/], ['谁花得最多', '除了他呢', /^除了.*花得最多的是/], ['老徐来过几次', '上个月呢', /^早起的老徐.*上个月来过/],
  // Slips of the keyboard.
  ['老许来过几次', /^早起的老徐.*来过/], ['优惠卷用了几张', /^券用掉/], ['有差平没', /差评/],
  ['昨天收了多少', '那前天呢', '这两天加起来呢', /^一共\d/], ['上个月来了多少人', '新来的有几个', /^上个月第一次来的客人有/], ['谁花得最多', '他电话给我', /电话1\d{10}/], ['这个月收了多少', '有没有超过上月', /^(?:是的|没有)，本月比上个月同期/], ['哪天生意最好', '客人一般几点来的多', /^近30天/],
  // "他" is who that asks for, and nobody of whom was told before.
  ['老徐来过几次', '谁是我最大的客户，他电话多少', /最多的是(.+?)（\d+元）[^]*\n\1电话1\d{10}/], ['谁花得最多，电话给我', /最多的是(.+?)（\d+元）[^]*\n\1电话1\d{10}/], ['什么卖得最差', '那最贵的呢', /^最贵的是满杯橙橙茶/],
  ['怎么投诉', '电话多少', /方远（电话/], ['有多少会员', '电话多少', /^(?!.*方远（电话)[^]*1\d{10}/], ['老徐和小满谁来得多', '他们俩谁花得多', /多[\d.]+元：.+元，.+元/],
  ['哪个产品最赚钱', '那第二名呢', /收得最多的是手打柠檬茶/], ['谁花得最多', '第二名呢', '第三名呢', /^除了[^，]+和[^，]+，会员里，到现在花得最多的是/], ['什么卖得最好', '第二名呢', '还有货吗', /^手打柠檬茶还有/],
])('a merchant: %s, %s', (...talk) => {
  const says = talk.pop()!
  expect(askedInTurn(talk as string[])).toMatch(says)
})

/** The last answer of a talk with a merchant. */
function askedInTurn(talk: string[]): string {
  const turns: Turn[] = []
  for (const question of talk) turns.push({ question, answer: answerMerchant({ store, shop, question }, turns).text })
  return turns.at(-1)!.answer
}

/** A cashier hands out what was paid. */
test('a sum that somebody paid is looked for exactly', () => {
  const ask = (question: string) => answerMerchant({ store, shop, question }, []).text
  expect(ask('客人说刚付了4200块，到了没')).toMatch(/^没有，今天没收到4200元的/)
  expect(ask('钱进来了没')).toMatch(/今天收款/)
  expect(ask('有没有收到4200元的')).toMatch(/4200元的收款一笔也没有/)
  expect(ask('有没有收到42元的')).not.toContain('以上')
})

test('what waits today comes first', () => {
  const ask = (question: string) => answerMerchant({ store, shop, question }, []).text
  expect(ask('今天最重要的3件事是什么？')).toMatch(/1\. 今天有\d+个预订等着.*\n2\. \d+位客人在等你回话/)
  expect(ask('今天有几单要核销？')).toMatch(/^今天要核销的预订有/)
  expect(ask('生意Marrowind的17条巡航规则分别是什么？怎么配置？')).toMatch(/生日关怀.*唤醒.*新客.*复购.*流失.*满额.*节日/)
  expect(ask('生意Marrowind的17条巡航规则分别是什么？怎么配置？')).not.toContain('帮不上')
  expect(ask('最近入会的是谁')).toMatch(/^近30天入会的会员有\d位/)
})

test.each<[first: string, ...talk: string[], says: string]>([
  ['写条朋友圈，今天车厘子到了', '加上39块一斤，很甜', '把39改成35', '今天车厘子到了。35块一斤，很甜。等您来！——'],
  ['帮我写个元旦放假的通知', '1号到3号休息，4号开门', '各位客人：元旦放假，1号到3号休息，4号开门。——'],
  ['写个通知，明天停水不营业', '去掉“停水”两个字', '各位客人：明天不营业。——'], ['写条朋友圈，今天草莓到了', '前面加一句 好消息', '好消息，今天草莓到了。'], ['写句话回客人，就说退一半', '不是 就说不好意思 给您退一半', '您好，不好意思，给您退一半。——'],
  ['写句话给客人道歉', '加一句下次来送他一杯', '下次来送您一杯。——'],
  ['写个招聘兼职的 周末两天 一天120', '加上要会做奶茶的优先 电话写店里的', '招人：兼职，周末两天，一天120。要会做奶茶的优先，电话0715-5550101。'], ['写个通知 明天下午三点停电 六点来电', '不是三点 是两点', '明天下午两点停电，六点来电'],
  ['有个客人说杯子漏了 怎么回他', '不是漏了 是送晚了 给他补一杯', '对不起，送晚了，给您补一杯。——'], ['给老徐写条消息 祝他元旦快乐', '老徐您好！祝您元旦快乐。'],
])('a text that was written is changed: %s, %s', (...talk) => {
  const says = talk.pop()!
  expect(askedInTurn(talk)).toContain(says)
})
