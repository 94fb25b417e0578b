import { sql } from 'drizzle-orm'
import { afterEach, expect, test, vi } from 'vitest'
import { dayText } from '../../src/shared/format'
import { Store } from './store'
import { clockOf, dayAfter, dayOf, dayOfRow, HOUR, isDay, keepTime, startOf } from './town-time'

afterEach(() => {
  keepTime()
  vi.useRealTimers()
})

test('hours and days are the town’s, wherever the machine stands', () => {
  const morning = '2026-12-31T23:05:00.000Z'
  expect([new Date(morning).getHours(), clockOf(morning), dayOf(morning)]).toEqual([7, '07:05', '2027-01-01'])
  expect([startOf('2027-01-01'), dayAfter('2027-01-01', -1), dayAfter('2028-02-28', 2)]).toEqual(['2026-12-31T16:00:00.000Z', '2026-12-31', '2028-03-01'])
})

test('a day counts that the calendar has', () => {
  expect(['2028-02-29', '2027-02-29', '2027-04-31', '2027-1-5', '+002027-01-05', ''].map(isDay)).toEqual([true, false, false, false, false, false])
})

test.each(['Asia/Shanghai', 'America/New_York', 'Australia/Adelaide', 'Asia/Kathmandu'])('in %s a query knows the days as well, also those before the clock was changed', zone => {
  keepTime(zone)
  vi.useFakeTimers({ now: new Date('2026-12-29T12:00:00Z'), toFake: ['Date'] })
  const { db } = new Store([])
  const moments = Array.from({ length: 365 * 24 }, (_, hours) => new Date(Date.now() - hours * HOUR + 60_000).toISOString())
  const days = db.all<{ at: string; day: string }>(sql`select value as at, ${dayOfRow(sql`value`)} as day from json_each(${JSON.stringify(moments)})`)
  expect(days.filter(({ at, day }) => day !== dayOf(at))).toEqual([])
  expect(dayText('2026-12-29')).toBe('2026-12-29')
})
