/** A time that a question names: its days, and which hours and days of the week of them count. */
import { DAY, dayAfter, dayOf, startOf } from '../../core/town-time'
import { DAY_END, type Hours } from '../../tools/hearing/hours'
import type { Days } from '../../tools/hearing/period'
import type { Said } from '../../tools/hearing/said'

export interface When extends Days { hours?: Hours; weekdays?: Said['weekdays']; /** What it was compared with. */ beside?: When }

export const today = (): When => ({ name: '今天', from: dayOf(), to: dayOf() })
export const lately = (days: number): When => ({ name: `近${days}天`, from: dayAfter(dayOf(), 1 - days), to: dayOf() })
export const isAhead = ({ from }: Pick<Days, 'from'>) => from > dayOf()

/** Nothing of it has happened yet. */
export function isToCome({ from, hours }: When): boolean {
  const now = new Date()
  return from > dayOf(now) || from === dayOf(now) && (hours?.from ?? 0) > now.getHours() * 60 + now.getMinutes()
}

/** "上周晚上", "11月周末" */
export const whenText = ({ name, hours, weekdays }: When): string => `${name}${weekdays?.name ?? ''}${hours && !name.includes(hours.name) ? hours.name : ''}`

/** An evening may go on after midnight. */
const isLong = ({ hours }: When) => hours !== undefined && hours.from < DAY_END && hours.to > DAY_END

/** Between which moments something must have been, for a query. */
export const boundsOf = (when: When): [from: string, until: string] => [startOf(when.from), startOf(dayAfter(when.to, isLong(when) ? 2 : 1))]

/** Tells of a moment whether it is meant. */
export function within(when: When): (time: string) => boolean {
  const [from, until] = boundsOf(when)
  const { hours, weekdays } = when
  if (!hours && !weekdays) return time => time >= from && time < until
  const [first, last] = [hours?.from ?? 0, hours?.to ?? DAY_END]
  return time => {
    if (time < from || time >= until) return false
    const date = new Date(time)
    const minute = date.getHours() * 60 + date.getMinutes()
    // What is over after midnight still belongs to the evening before.
    const isAfter = isLong(when) && minute + DAY_END < last
    const own = isAfter ? new Date(date.getTime() - DAY) : date
    const isHour = isAfter || minute >= first && minute < last || first >= DAY_END && minute + DAY_END < last
    return isHour && dayOf(own) >= when.from && dayOf(own) <= when.to && (!weekdays || weekdays.days.includes(own.getDay()))
  }
}

/** Whenever it was, or will be. */
export const EVER: When = { name: '', from: '2000-01-01', to: '2099-12-31' }
export const isEver = ({ from, to, hours, weekdays }: When) => from === EVER.from && to === EVER.to && !hours && !weekdays
export const untilNow = (): When => ({ ...EVER, to: dayOf() })

/** So many days of a time without end are looked at. */
const AHEAD = 60

/** Each day that is meant and over; a time that has only begun has today alone. */
export function daysOf({ from, to, weekdays }: When): string[] {
  const days: string[] = []
  const last = from < dayOf() && to >= dayOf() ? dayAfter(dayOf(), -1) : to === EVER.to ? dayAfter(from, AHEAD) : to
  for (let day = from; day <= last; day = dayAfter(day, 1)) if (!weekdays || weekdays.days.includes(new Date(`${day}T12:00`).getDay())) days.push(day)
  return days
}
