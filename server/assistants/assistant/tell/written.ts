/** Whether what somebody wrote holds then, for them and there. */
import { read, type Said } from '../../../tools/hearing/said'

export type When = Pick<Said, 'days' | 'weekdays' | 'hours'>

/** The days of the week that a text names. */
function weekdaysOf({ days, weekdays }: When): number[] | undefined {
  const named = days.flatMap(({ weekdays = [], from, to, ahead }) => {
    if (weekdays.length) return weekdays
    return from === to ? [new Date(`${ahead.from}T12:00`).getDay()] : []
  })
  const all = [...named, ...weekdays?.days ?? []]
  return all.length ? all : undefined
}

/** When somebody could work: "晚上", "周末". */
export const timeAsked = ({ hours, weekdays, days }: When): string | undefined =>
  hours?.name ?? weekdays?.name ?? days.find(({ weekdays }) => weekdays)?.name.replace(/[这上下]个?(?=周)/, '')

/** None of these lines names a day that is asked for, and one names another. */
export function isOtherDay(lines: string[], clauses: Said[]): boolean {
  const asked = clauses.flatMap(({ days }) => days.map(({ ahead }) => ahead))
  const named = lines.flatMap(line => read(line).days.map(({ ahead }) => ahead))
  return asked.length > 0 && named.length > 0 && !named.some(({ from, to }) => asked.some(day => from <= day.to && day.from <= to))
}

const DAY = 24 * 60

/** "工作日下午两点后可以包场" holds for no Saturday; nothing where it names no time, or they don't. */
export function holdsThen(line: string, asked: When): boolean | undefined {
  const written = read(line)
  const [days, then] = [weekdaysOf(written), weekdaysOf(asked)]
  if (days && then && !days.some(one => then.includes(one))) return false
  const hours = written.hours ?? written.sides.at(0)
  // Who comes in the evening may come at night; whether, they say themselves.
  if (!hours || !asked.hours || hours.part === '晚上' && asked.hours.part === '深夜') return days && then ? true : undefined
  const { from, to } = asked.hours
  // A night goes on after midnight.
  return [0, DAY].some(later => from + later < hours.to && hours.from < to + later)
}
