/** Festivals as people call them. */
import { comingDays, festivals as known } from '../../autopilot/calendar'
import { numberOf } from '../../hearing/numbers'

/** Where it isn't the calendar's own name without its last character. */
const called: [said: RegExp, name: string][] = [
  [/过年|拜个?年|年货|大年|团年|初[一二三四五六七八]/, '春节'], [/跨年/, '元旦'], [/三八|女神节/, '妇女节'], [/五一/, '劳动节'], [/六一/, '儿童节'], [/(?<!双)十一(?!月|点|[块元个号日])/, '国庆节'], [/双11/, '双十一'], [/平安夜/, '圣诞节'],
  // Of these the calendar has no days.
  ...['冬至', '清明', '腊八', '小年', '除夕', '母亲节', '父亲节', '双十二', '立冬', '小满', '立秋', '三伏', '开学', '毕业季', '升学宴', '520'].map((name): [RegExp, string] => [new RegExp(name), name]),
]

/** The one that somebody names, near or not. */
export const festivalIn = (question: string): string | undefined =>
  called.find(([said]) => said.test(question))?.[1] ?? known.find(name => question.includes(name.replace(/节$/, '')))

/** What is told of the days until then: of the one that is named, of a month's, or of the next for which there is still time. */
export function tellDays(question: string): string {
  const days = comingDays()
  const name = festivalIn(question)
  const month = /([\d一二三四五六七八九十]+)月/.exec(question)?.[1]
  const near = name ? days.filter(day => day.name === name) : month ? days.filter(({ day }) => Number(day.slice(5, 7)) === numberOf(month)) : days.filter(({ daysLeft }) => daysLeft > 2).slice(0, 2)
  if (name && !near.length) return known.includes(name) ? `${name}还早，提前半个月准备就来得及。` : ''
  return near.length ? `${near.map(({ name, daysLeft }) => daysLeft ? `${name}还有${daysLeft}天` : `今天就是${name}`).join('，')}。` : ''
}
