/** What isn't in the records themselves but follows from them: what a day or a month to come may bring. */
import { dayAfter, dayOf } from '../../core/town-time'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { dayWithWeekday } from '../records/aims'
import { money } from '../records/measure'
import { daysCalled, lengthOf } from '../records/spans'
import type { Question } from './question'
import { paidOn } from './tables/takings'

const [WEEKS, LATELY] = [4, 30]
const rounded = (fen: number) => money(Math.round(fen / 10_000) * 10_000)
const on = (asked: Question, from: string, to = from) => paidOn(asked, { from, to })

/** What the last days of the same weekday brought, for who has to prepare for such a day. */
export function prepare(asked: Question): string {
  const day = asked.said.days.map(({ ahead }) => ahead).find(({ from }) => from >= dayOf())?.from ?? dayAfter(dayOf(), 1)
  const last = dayAfter(day, -7 * Math.max(1, Math.ceil(lengthOf({ from: dayOf(), to: day }) / 7)))
  const days = Array.from({ length: WEEKS }, (_, week) => on(asked, dayAfter(last, -7 * week)))
  const [takings, sales] = [days.reduce((sum, { takings }) => sum + takings, 0) / WEEKS, days.reduce((sum, { sales }) => sum + sales, 0) / WEEKS]
  return `${dayWithWeekday(day)}可以照平时备：前${WEEKS}个${dayWithWeekday(day).slice(-2)}平均${Math.round(sales)}笔，收款${money(takings)}。过节加一两成；天气会差多少，记录里看不出来。先备八成，留些料随时能补。`
}

/** All of the week, the year or the month, whatever of it is over. */
function spanOf({ said: { days } }: Question) {
  const { name, from } = days.find(({ name }) => ['本周', '今年'].includes(name)) ?? daysCalled('本月')
  if (name === '本周') return { name, from, to: dayAfter(from, 6), end: '周日' }
  return name === '今年' ? { name, from, to: `${from.slice(0, 4)}-12-31`, end: '年底' } : { name, from, to: dayAfter(`${dayAfter(from, 31).slice(0, 8)}01`, -1), end: '月底' }
}

/** What a week, a month or a year may come to at the speed of the last weeks, and whether that reaches the sum that they name. */
export function foresee(asked: Question): string {
  const { about, days } = asked.said
  const daily = on(asked, dayAfter(dayOf(), -LATELY), dayAfter(dayOf(), -1)).takings / LATELY
  if (!daily) return `近${LATELY}天没有收款，算不出来。`
  const speed = `近${LATELY}天平均每天${money(daily)}`
  const next = days.map(({ ahead }) => ahead).find(({ from, to }) => from > dayOf() || to === dayOf() && from === to)
  if (next) return next.from === next.to ? prepare(asked) : `${speed}。照这个速度，${next.name}大约${rounded(daily * lengthOf(next))}；过节和天气会让它变。`
  const goal = Math.max(0, ...(about.match(new RegExp(NUMBER, 'g')) ?? []).map(numberOf)) * 100
  if (goal && /多久|什么时候|几天|哪天/.test(about)) return `${speed}，照这个速度收${money(goal)}要${Math.ceil(goal / daily)}天。`
  const { name, from, to, end } = spanOf(asked)
  const sofar = on(asked, from, dayOf()).takings
  const expected = sofar + daily * (lengthOf({ from: dayOf(), to }) - 1)
  const verdict = !goal ? '' : sofar >= goal ? '已经到了。' : expected >= goal ? '够得到。' : '照现在的速度够不到。'
  return `${verdict}${name}到现在收款${money(sofar)}，${speed}，到${end}大约${rounded(expected)}。房租、材料和人工没有减。`
}
