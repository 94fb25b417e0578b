/** What merchants say besides, and what no record of the shop can answer. */
import { clockText } from '../../src/utils/format'
import { answer, newConversation } from '../assistant/answer'
import { districtOf } from '../assistant/asker'
import { townOf } from '../assistant/town'
import { comingDays } from '../autopilot/calendar'
import { type Abilities, type Asked, says } from './ability'
import { breakEven } from './sums'

export const CANT = '这个我答不上来。店里的收款、会员、商品、券、预订和评价可以问我，App里什么在哪里、怎么弄也可以。'

/** "离过年还有多久". */
function tellFestival(question: string): string {
  const days = comingDays()
  const named = days.find(({ name }) => question.replace('过年', '春节').includes(name.replace(/节$/, ''))) ?? (/离|多久|下个节/.test(question) ? days[0] : undefined)
  return named ? `离${named.name}还有${named.daysLeft}天（${Number(named.day.slice(5, 7))}月${Number(named.day.slice(8))}日）。` : ''
}

export const talk = {
  hello: says('在的，想了解店里的哪一块？'),
  thanks: says('不客气，随时问我。'),
  who: says('我是本店的AI助手，按规则查本店的记录：营业额、会员、会员卡、商品、优惠券、预订、评价；也能告诉你功能在哪里，生意不好时出出主意。', [[/念|读|说话|语音|不识字|打字/, '我只能写字。不想打字，用手机键盘上的话筒说出来；看不清，手机设置里的“朗读屏幕”能念给你听。']]),
  mood: says('辛苦了，先喝口水，歇五分钟。想看看店里的情况，问我“最近生意怎么样”；要出主意，问我“今天该做什么”。'),
  sure: says('数字来自本店在App里的记录：客人扫码付的、卖卡和充值的都算，收的现金不算。和你的本子对不上，多半是差在现金；每一笔都能在“今日收款”里核对。'),
  clock: {answer: ({ question }) => `现在是${new Date().getMonth() + 1}月${new Date().getDate()}日星期${'日一二三四五六'[new Date().getDay()]}，${clockText(new Date())}。${tellFestival(question)}` },
  profit: {
    // Who names what it costs can be told what is left.
    answer: asked => /(?:成本|本钱|料钱).{0,4}[\d一二两三四五六七八九十]/.test(asked.question) ? breakEven(asked) : '成本、房租、工资和税本店的记录里没有，所以算不出利润和亏赢。收款多少可以问我，再减去这些就是。',
  },
} satisfies Abilities

const MOST = 2

/** What the town has, the residents' assistant knows. */
function tellTown({ store, shop, question }: Asked): string {
  const { latitude, longitude } = shop
  const place = latitude && longitude ? { latitude, longitude } : undefined
  const { shops = [], services = [] } = answer({ store, town: townOf(store), now: new Date(), place, district: districtOf(shop), offers: [] }, question, newConversation())
  const found = [
    ...shops.filter(({ id, phone }) => id !== shop.id && phone).map(({ name, phone, hours }) => `${name}（电话${phone}${hours ? `，${hours}` : ''}）`),
    ...services.map(({ title, contactName, contactPhone }) => `街坊${contactName}（${title}${contactPhone && `，电话${contactPhone}`}）`),
  ].slice(0, MOST)
  return found.length ? `可以找${found.join('，或者')}。` : '镇上登记的店里没有合适的。可以在社区发个帖子问问街坊。'
}

/** Heard so that they aren't taken for something else: to these he says that he can't, and where else to ask. */
export const outside = {
  townService: {
    answer: tellTown,
  },
  outside: says('这个我帮不上：做法、进货、房租、人事和天气，本店的记录里都没有。',
    [[/wifi|坐一下午|不买东西/i, '客气地递张菜单：“您坐着歇，要不要来一杯热的？”位子不够时再请他让一让，别当众赶人。'], [/寄.{0,8}到|快递/, '饮料寄不了，路上会坏；能放的东西自己找快递寄，App里没有发货的功能。'], [/迟到|偷懒|顶嘴|怎么说[她他]|吵架|请假/, '先私下问问原因，再把规矩讲清楚：几点到、迟到怎么算，写下来两个人都认。App里没有考勤，有没有迟到要你自己记。'], [/天气|下雨|几度|冷不冷/, '天气我看不到，手机自带的天气里有。要按平时的客流备货，可以问我“明天要备多少”。']],
  ),
  none: says(CANT),
} satisfies Abilities
