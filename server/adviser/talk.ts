/** What merchants say besides. */
import { clockText } from '../../src/utils/format'
import { comingDays } from '../autopilot/calendar'
import { type Abilities, says } from './ability'
import { festivalIn } from './advice/festivals'
import { breakEven } from './sums'

/**
 * Names what can be asked instead, so it has to change when the assistant learns or loses a
 * subject.
 */
export const CANT = '这个我答不上来。店里的收款、会员、商品、券、预订和评价可以问我，App里什么在哪里、怎么弄也可以。'

/** "离过年还有多久". */
function tellFestival(question: string): string {
  const days = comingDays()
  // A festival named in the question comes first. Otherwise the first coming day is taken, but
  // only if the question asks how long it is; a plain question about the time gets no festival.
  const named = days.find(({ name }) => name === festivalIn(question)) ?? (/离|多久|下个节/.test(question) ? days[0] : undefined)
  // Cuts month and day out of a date like 2026-02-07; Number drops the leading zeros, which gives
  // 2月7日.
  return named ? `离${named.name}还有${named.daysLeft}天（${Number(named.day.slice(5, 7))}月${Number(named.day.slice(8))}日）。` : ''
}

/**
 * In `clock`, getMonth counts from 0, so 1 is added, and getDay gives 0 for Sunday, so the string
 * of weekdays has to begin with 日. `profit` hands over to breakEven only when a number follows the
 * word for cost within four characters.
 */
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
