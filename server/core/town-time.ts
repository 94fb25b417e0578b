import { sql, type SQLWrapper } from 'drizzle-orm'

/** The zone of the machine, by its name: the town's replaces it. */
export const machineZone = Intl.DateTimeFormat().resolvedOptions().timeZone

/** The town keeps its own time, whatever the machine's zone: from here on every hour and every day is the town's. */
export function keepTime(zone = 'Asia/Shanghai') {
  process.env.TZ = zone
}
keepTime()

export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

const two = (value: number) => String(value).padStart(2, '0')

/** "2026-12-22". */
export const dayOf = (time: string | number | Date = Date.now()): string => {
  const date = new Date(time)
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}

/** How many minutes its clock is ahead of the world's. */
const aheadAt = (time: number) => -new Date(time).getTimezoneOffset()

/** The same in a query, where times are the world's. Summer time may have begun or ended since a record was made. */
export function dayOfRow(time: SQLWrapper): SQLWrapper {
  const now = Date.now()
  const changes: SQLWrapper[] = []
  for (let months = 24; months > 0; months--) {
    const [from, to] = [now - months * 30 * DAY, now - (months - 1) * 30 * DAY]
    if (aheadAt(from) !== aheadAt(to)) changes.push(sql`when ${time} < ${changeBetween(from, to)} then ${aheadAt(from)}`)
  }
  const minutes = changes.length ? sql`case ${sql.join(changes, sql` `)} else ${aheadAt(now)} end` : sql`${aheadAt(now)}`
  return sql`date(${time}, ${minutes} || ' minutes')`
}

/** The minute at which the clock was changed. */
function changeBetween(from: number, to: number): string {
  const before = aheadAt(from)
  while (to - from > 1) {
    const middle = Math.floor((from + to) / 2)
    if (aheadAt(middle) === before) from = middle
    else to = middle
  }
  return new Date(to).toISOString()
}

/** Whether the calendar has it: "2026-02-30" would pass for the 2nd of March. The day after 9999-12-31 couldn't be written. */
export const isDay = (text: string): boolean => /^(?!9999)\d{4}-\d\d-\d\d$/.test(text) && dayOf(`${text}T12:00`) === text

/** "09:30". */
export const clockOf = (time: string | number | Date = Date.now()): string => {
  const date = new Date(time)
  return `${two(date.getHours())}:${two(date.getMinutes())}`
}

/** "2026-12-22 09:30:00", for pages that show a time as it comes; nothing for what hasn't happened. */
export const timeText = (time: string | number | Date | undefined): string => time ? `${dayOf(time)} ${clockOf(time)}:${two(new Date(time).getSeconds())}` : ''

/** The day some days after another, or before it. */
export const dayAfter = (day: string, days: number): string => dayOf(Date.parse(`${day}T12:00`) + days * DAY)

/** The Monday with which a day's week begins. */
export const weekOf = (day: string): string => dayAfter(day, -((new Date(`${day}T12:00`).getDay() + 6) % 7))

/** The first day of its month. */
export const monthOf = (day: string): string => `${day.slice(0, 7)}-01`
export const monthBefore = (month: string, months = 1): string => months ? monthBefore(monthOf(dayAfter(monthOf(month), -1)), months - 1) : month
export const endOfMonth = (month: string): string => dayAfter(monthOf(dayAfter(month, 31)), -1)

/** The first moment of a day, as records hold times; a day's records lie from here to the next day's. */
export const startOf = (day: string): string => new Date(`${day}T00:00`).toISOString()

/** The last second of a day, for what holds until then. */
export const endOf = (day: string): string => new Date(`${day}T23:59:59`).toISOString()
