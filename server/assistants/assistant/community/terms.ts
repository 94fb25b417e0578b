/** What a written line allows, held against what somebody asks: "三小时起" against "只做两个小时", "周二周四上午" against "周末". */
import { type Measure, measuresIn, missed } from '../../../tools/hearing/measures'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { TAKEN } from '../../../tools/hearing/period'
import { read, type Said } from '../../../tools/hearing/said'

/** "我今年五十八了" */
const AGE = new RegExp(`(?:今年|${TAKEN}|才|快|都|[我妈爸他她])(${NUMBER})(?:岁|了|(?=[ ，吗]|$))`)
/** "书台街1到60号", "我住80号" */
const HOUSES = new RegExp(`(${NUMBER})[到至-](${NUMBER})号`)
const HOUSE = new RegExp(`(${NUMBER})号`)

function agesIn(about: string): Measure[] {
  const [said = '', years] = AGE.exec(about) ?? []
  return years ? [{ of: 'age', said, from: numberOf(years), to: numberOf(years) }] : []
}

function houseMeant(line: string, about: string): boolean | undefined {
  const [, first, last] = HOUSES.exec(line) ?? []
  const house = numberOf(HOUSE.exec(about)?.[1] ?? '零')
  return last && house ? house >= numberOf(first) && house <= numberOf(last) : undefined
}

/** The days of the week that a text names. */
export const weekdaysOf = ({ days, weekdays }: Said): number[] | undefined => {
  const all = [...days.flatMap(({ weekdays = [], from, to, ahead }) => weekdays.length ? weekdays : from === to ? [new Date(`${ahead.from}T12:00`).getDay()] : []), ...weekdays?.days ?? []]
  return all.length ? all : undefined
}

/** When somebody could work: "晚上", "周末". */
export const timeAsked = ({ hours, weekdays, days }: Said): string | undefined => hours?.name ?? weekdays?.name ?? days.find(({ weekdays }) => weekdays)?.name.replace(/[这上下]个?(?=周)/, '')

/** None of these lines names a day that is asked for, and one names another. */
export function isOtherDay(lines: string[], clauses: Said[]): boolean {
  const asked = clauses.flatMap(({ days }) => days.map(({ ahead }) => ahead))
  const named = lines.flatMap(line => read(line).days.map(({ ahead }) => ahead))
  return asked.length > 0 && named.length > 0 && !named.some(({ from, to }) => asked.some(day => from <= day.to && day.from <= to))
}

/** Whether the line allows what is asked; nothing where it speaks of no such thing. What is off in its hours can be had at all others. */
export function allows(line: string, clause: Said, isOff = false): boolean | undefined {
  const written = read(line)
  const [end, day] = [written.days.at(0), clause.days.at(0)]
  if (end && /截止|为止/.test(line)) return day && day.ahead.from <= end.ahead.to
  const [days, asked] = [weekdaysOf(written), weekdaysOf(clause)]
  if (days && asked && !days.some(one => asked.includes(one))) return false
  const hours = written.hours ?? written.sides.at(0)
  if (hours && clause.hours && isOff) return clause.hours.at < hours.from || clause.hours.at >= hours.to
  // Who comes in the evening may come at night; whether, they say themselves.
  if (hours?.part === '晚上' && clause.hours?.part === '深夜') return undefined
  if (hours && clause.hours) return clause.hours.from < hours.to && hours.from < clause.hours.to
  const miss = missed(measuresIn(line), [...measuresIn(clause.about), ...agesIn(clause.about)])
  if (miss) return miss === 'kept'
  return houseMeant(line, clause.about) ?? (days && asked && !isOff ? true : undefined)
}
