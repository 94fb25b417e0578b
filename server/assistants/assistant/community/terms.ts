/** What a written line allows, held against what somebody asks: "三小时起" against "只做两个小时", "周二周四上午" against "周末". */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { TAKEN } from '../../../tools/hearing/period'
import { read, type Said } from '../../../tools/hearing/said'

/** From so many to so many of something: "四到八岁". */
interface Bound { unit: string; from: number; to: number }

const UNIT = '(岁|个?小时|个?钟头|天|个?人|位|公里|公斤|斤|份|张|号)'
const bounds: [said: RegExp, from: (...numbers: number[]) => [from: number, to: number]][] = [
  [new RegExp(`(${NUMBER})${UNIT}?[到至~-](${NUMBER})${UNIT}`), (least, most) => [least, most]],
  [new RegExp(`(${NUMBER})${UNIT}(?:以上|起|打底)`), least => [least, Infinity]],
  [new RegExp(`(?:满|至少|最少)(${NUMBER})${UNIT}`), least => [least, Infinity]],
  [new RegExp(`(${NUMBER})${UNIT}(?:以下|以内|之内|内|封顶)`), most => [0, most]],
  [new RegExp(`(?:不超过|最多|限)(${NUMBER})${UNIT}`), most => [0, most]],
]
const unitOf = (unit: string) => unit.replace(/^个/, '').replace('钟头', '小时').replace('位', '人').replace('公斤', '斤')
const isUnit = (part: string | undefined) => part !== undefined && new RegExp(`^${UNIT}$`).test(part)

function boundIn(line: string): Bound | undefined {
  for (const [said, limits] of bounds) {
    const parts = said.exec(line)?.slice(1).filter(Boolean)
    if (!parts) continue
    const unit = parts.findLast(isUnit)!
    const times = unit === '公斤' ? 2 : 1
    const [from, to] = limits(...parts.filter(part => !isUnit(part)).map(part => numberOf(part) * times))
    return { unit: unitOf(unit), from, to }
  }
  return undefined
}

const AMOUNT = new RegExp(`(${NUMBER})(?:多)?${UNIT}`)
/** "我今年五十八了" */
const AGE = new RegExp(`(?:今年|${TAKEN}|才|快|都)(${NUMBER})(?:岁|了|(?=[ ，吗]|$))`)

function amountIn(about: string): { number: number; unit: string } | undefined {
  const age = AGE.exec(about)?.[1]
  if (age) return { number: numberOf(age), unit: '岁' }
  const [, number, unit] = AMOUNT.exec(about) ?? []
  return number ? { number: numberOf(number) * (unit === '公斤' ? 2 : 1), unit: unitOf(unit) } : undefined
}

/** The days of the week that a text names. */
const weekdaysOf = ({ days, weekdays }: Said): number[] | undefined => {
  const all = [...days.flatMap(({ weekdays = [], from, to, ahead }) => weekdays.length ? weekdays : from === to ? [new Date(`${ahead.from}T12:00`).getDay()] : []), ...weekdays?.days ?? []]
  return all.length ? all : undefined
}

const shares = (one: number[], other: number[]) => one.some(day => other.includes(day))

/** Whether the line allows what is asked; nothing where it speaks of no such thing. What is off in its hours can be had at all others. */
export function allows(line: string, clause: Said, isOff = false): boolean | undefined {
  const written = read(line)
  const [end, day] = [written.days.at(0), clause.days.at(0)]
  if (end && /截止|为止/.test(line)) return day && day.ahead.from <= end.ahead.to
  const [days, asked] = [weekdaysOf(written), weekdaysOf(clause)]
  if (days && asked && !shares(days, asked)) return false
  const hours = written.hours ?? written.sides.at(0)
  if (hours && clause.hours && isOff) return clause.hours.at < hours.from || clause.hours.at >= hours.to
  if (hours && clause.hours) return clause.hours.from < hours.to && hours.from < clause.hours.to
  const [bound, amount] = [boundIn(line), amountIn(clause.about)]
  if (bound && amount && bound.unit === amount.unit) return amount.number >= bound.from && amount.number <= bound.to
  return days && asked && !isOff ? true : undefined
}
