/** The time, the day, and what somebody wants to be reminded of. */
import { clockText, monthDayText } from '../../../../src/shared/format'
import { comingDays, festivalCalled, festivalNames, nextFestival } from '../../../core/calendar'
import { dayOf } from '../../../core/town-time'
import type { Question } from './telling'

const dateWords = (day: string) => `${monthDayText(day)}星期${'日一二三四五六'[new Date(`${day}T12:00`).getDay()]}`

/** The moon, the sun and the state's holidays stand in no record here. */
const UNKNOWN = /农历|阴历|老历|腊月|正月|冬月|初[一二三四五六七八九十几]|闰|黄历|宜不宜|吉日|哪天好|选哪天|头七|除夕|年三十|小年|腊八|清明|冬至|[母父]亲节|高考|节气|立[春夏秋冬]|三伏|[入出]伏|数九|天亮|天黑|日出|日落|调休|放.{0,3}假|几天假|[寒暑]假/

/** "离春节还有46天，2月6日星期六。" */
function tellFestival(words: string, today: string): string | undefined {
  const said = festivalNames.find(name => words.includes(name))
  const festival = said ? nextFestival(festivalCalled(said), today) : /下一?个节|什么节/.test(words) ? comingDays(today)[0] : undefined
  return festival && (festival.daysLeft ? `离${festival.name}还有${festival.daysLeft}天，${dateWords(festival.day)}。` : `今天就是${festival.name}。`)
}

export function tellTime({ words }: Pick<Question, 'words'>, now: Date): string {
  if (UNKNOWN.test(words)) return '这个我不知道，手机自带的日历和天气里查得准。'
  const today = dayOf(now)
  return tellFestival(words, today) ?? `现在是${now.getFullYear()}年${dateWords(today)}，${clockText(now)}。`
}
