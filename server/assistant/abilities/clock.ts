/** The time, the day, and what somebody wants to be reminded of. */
import { clockText } from '../../../src/utils/format'
import { plainly } from '../../hearing/words'
import { dayOf } from '../../town-time'
import { lunarWords, tellDay } from '../calendar'
import { asks } from '../suggestions'
import { type Ability, leads, type Rather, ratherIn, told } from './ability'

/**
 * Answers questions about time and dates from the asker's clock and the lunar calendar, and
 * explains why reminders cannot be set here. A question is held against this table of things not
 * known first, and only then is a date or the present time told.
 */
const unknown: Rather[] = [
  [/宜|吉日|哪天好|选哪天|讲究/, '黄历上的宜忌我不懂，问问家里的长辈，或者翻翻黄历。定好了日子，要订酒席、搬家、订花，告诉我就行。'],
  [/天亮|天黑|日出|日落/, '天亮、天黑的时间，手机自带的天气里查得准。'],
  [/闰|立[春夏秋冬]|节气|数九|三伏|入伏|出伏|头七|寒假|暑假/, '这个日子我没有记，手机自带的日历里查得准；学校放假问老师。'],
]

const clock: Ability = {
  answer({ now }, question) {
    const text = plainly(question)
    const today = dayOf(now)
    const day = tellDay(text, today)
    const isHoliday = /放.{0,3}假|几天假|调休|上班/.test(text)
    // A match in the table wins even when `tellDay` found a date. Without either, the present
    // moment is told; `getMonth` counts from 0, hence the + 1.
    return ratherIn(question, unknown)
      ?? told(day ? `${day}${isHoliday ? '放几天、怎么调休，看国务院办公厅每年公布的安排。' : ''}` : `现在是${now.getFullYear()}年${now.getMonth() + 1}月${now.getDate()}日星期${'日一二三四五六'[now.getDay()]}${lunarWords(today)}，${clockText(now)}。`)
  },
}

export const time = {
  clock,
  reminders: leads('我不会响铃，也不会到时候来喊你：在手机自带的“时钟”里定个闹钟，或者在日历里记一笔，最靠得住。', [
    [/打折|降到|便宜|降价/, '我不会自己来告诉你：想起来就问我一句“今天有什么优惠”；加入了那家店的会员，它有优惠会给你发通知。', asks('今天有什么优惠')],
    [/有货|开门|出炉|有位|开了/, '我盯不住店里：打个电话请店家留一份，到了通知你；说出店名，我把电话给你。'],
    [/预约|推拿|头发|理发|蛋糕/, '到时候我不会响，自己在手机上定个闹钟。约的是几点，随时问我“我的预约”。', asks('我的预约')],
  ]),
}
