/** What isn't in the records themselves but follows from them: how a day did beside others like it, and what one to come may bring. */
import { comingDays, lastFestival } from '../../core/calendar'
import { DAY, dayAfter, dayOf } from '../../core/town-time'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { dayText, dayWithWeekday } from '../records/asks'
import { money } from '../records/measure'
import { daysCalled, lengthOf } from '../records/spans'
import { festivalIn } from './advice/festivals'
import type { Question } from './question'
import { paidOn } from './tables/takings'

const [WEEKS, LATELY] = [4, 30]
const rounded = (fen: number) => money(Math.round(fen / 10_000) * 10_000)
const on = (asked: Question, from: string, to = from) => paidOn(asked, { from, to })

/** The last days of the same weekday. */
function alike(asked: Question, day: string): { takings: number; sales: number } {
  const ahead = Math.floor(Math.max(0, (Date.parse(day) - Date.parse(dayOf())) / DAY / 7))
  const days = Array.from({ length: WEEKS }, (_, week) => on(asked, dayAfter(day, -7 * (week + 1 + ahead))))
  return { takings: days.reduce((sum, { takings }) => sum + takings, 0) / WEEKS, sales: days.reduce((sum, { sales }) => sum + sales, 0) / WEEKS }
}

const usually = (asked: Question, day: string) => {
  const { takings, sales } = alike(asked, day)
  return `前${WEEKS}个${dayWithWeekday(day).slice(-2)}平均${Math.round(sales)}笔，收款${money(takings)}。`
}

const verdictOn = (change: number) => Math.abs(change) < 10 ? '和平时差不多' : change > 0 ? `不算差，比平时多${change}%` : `确实比平时少${-change}%`
const A_DAY = new RegExp(`(${NUMBER})[元块]?(?:钱)?一天|一天(?:才|就|只)?(${NUMBER})[元块]`)
const daily = (asked: Question) => on(asked, dayAfter(dayOf(), -LATELY), dayAfter(dayOf(), -1)).takings / LATELY

/** One day beside the same weekday of the weeks before, or a sum beside what a day usually brings. */
export function judge(asked: Question): string | undefined {
  const { about, days: [day, other], wants } = asked.said
  const sum = A_DAY.exec(about)
  if (sum) {
    const change = Math.round((numberOf(sum[1] ?? sum[2]) * 100 / daily(asked) - 1) * 100)
    return `近${LATELY}天平均每天${money(daily(asked))}，一天${sum[1] ?? sum[2]}元${verdictOn(change).replace('比平时', '')}。`
  }
  if (!day || other || day.from !== day.to || day.to >= dayOf() || wants.comparison && !wants.usual) return undefined
  const [own, before] = [on(asked, day.from), alike(asked, day.from)]
  const change = before.takings ? Math.round((own.takings / before.takings - 1) * 100) : 0
  return `${day.name}（${dayText(day.from)}）收款${money(own.takings)}，共${own.sales}笔；${usually(asked, day.from).slice(0, -1)}：${verdictOn(change)}。`
}

/** What such a day usually brings, for who has to prepare for it. */
export function prepare(asked: Question): string {
  const { days, about } = asked.said
  const ahead = days.map(({ ahead }) => ahead).find(({ name, from }) => from >= dayOf() && !/^本|[年月]$|内$/.test(name))
  const festival = festivalIn(ahead?.name ?? about)
  const day = festival ? comingDays().find(({ name }) => name === festival)?.day : ahead?.from ?? dayAfter(dayOf(), 1)
  const more = '先在平时的量上加一两成，留些料随时能补。'
  if (!day) return `${festival}卖多少没有单独的记录。近${LATELY}天平均每天收款${money(daily(asked))}。${more}`
  if (!festival) return `${dayWithWeekday(day)}可以照平时备：${usually(asked, day)}天气会差多少，记录里看不出来，先备八成，留一成料随时能补。`
  const { takings, sales } = on(asked, lastFestival(festival))
  return `${festival}是${dayWithWeekday(day)}。${sales ? `上一个${festival}收款${money(takings)}，共${sales}笔；` : `上一个${festival}没有记录，要多备多少只能估；`}平时${usually(asked, day)}${more}`
}

/** All of the week, the year or the month, whatever of it is over. */
function spanOf({ said: { days } }: Question) {
  const { name, from } = days.find(({ name }) => ['本周', '今年'].includes(name)) ?? daysCalled('本月')
  const end = { 本周: dayAfter(from, 6), 今年: `${from.slice(0, 4)}-12-31` }[name] ?? dayAfter(`${dayAfter(from, 31).slice(0, 8)}01`, -1)
  return { name, from, to: end, end: { 本周: '周日', 今年: '年底' }[name] ?? '月底' }
}

/** What a day, a week, a month or a year may come to, at the speed of the last weeks. */
export function foresee(asked: Question): string {
  const { about, days } = asked.said
  const next = days.map(({ ahead }) => ahead).find(({ from }) => from > dayOf())
  if (next && festivalIn(next.name)) return prepare(asked)
  const speed = `近${LATELY}天平均每天${money(daily(asked))}`
  if (next && next.from === next.to) return `${next.name}：${usually(asked, next.from)}过节和天气会让它变。`
  if (next || about.includes('明年')) return `${speed}。照这个速度，${next?.name ?? '明年'}大约${rounded(daily(asked) * (next ? lengthOf(next) : 365))}；过节和天气会让它变。`
  const last = days.find(({ name }) => name === '上个月')
  const named = Math.max(0, ...(about.match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)) * 100
  const goal = named || (last && /[超赶离]/.test(about) ? on(asked, last.from, last.to).takings : 0)
  if (goal && /多久|什么时候|几天|哪天/.test(about)) return daily(asked) ? `${speed}，照这个速度收${money(goal)}要${Math.ceil(goal / daily(asked))}天。` : `近${LATELY}天没有收款，算不出要多久。`
  const { name, from, to, end } = days[0]?.name === '今天' ? { ...days[0], end: '打烊' } : spanOf(asked)
  const sofar = on(asked, from, dayOf()).takings
  const left = lengthOf({ from: dayOf(), to }) - 1
  const expected = left ? sofar + daily(asked) * left : Math.max(sofar, alike(asked, dayOf()).takings)
  const costs = /[赚挣落存攒]|利润|房租/.test(about) ? '这是收款，房租、材料和人工没有减，成本我不知道。' : ''
  if (!goal) return `${name}到现在收款${money(sofar)}，${speed}。照这个速度，到${end}大约${rounded(expected)}。${costs}`
  if (goal <= sofar) return `已经到了：${name}收款${money(sofar)}。${costs}`
  const chance = expected >= goal ? '够得到' : '照现在的速度够不到'
  const needed = left ? `，剩${left}天，每天要收${money((goal - sofar) / left)}` : ''
  return `${chance}，还差${money(goal - sofar)}。${name}到现在收款${money(sofar)}${needed}；${speed}，${end}大约${rounded(expected)}。${costs}`
}
