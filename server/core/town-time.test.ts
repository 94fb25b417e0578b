import { expect, test } from 'vitest'
import { clockOf, dayAfter, dayOf, isDay, startOf } from './town-time'

test('hours and days are the town’s, wherever the machine stands', () => {
  const morning = '2026-12-31T23:05:00.000Z'
  expect([new Date(morning).getHours(), clockOf(morning), dayOf(morning)]).toEqual([7, '07:05', '2027-01-01'])
  expect([startOf('2027-01-01'), dayAfter('2027-01-01', -1), dayAfter('2028-02-28', 2)]).toEqual(['2026-12-31T16:00:00.000Z', '2026-12-31', '2028-03-01'])
})

test('a day counts that the calendar has', () => {
  expect(['2028-02-29', '2027-02-29', '2027-04-31', '2027-1-5', '+002027-01-05', ''].map(isDay)).toEqual([true, false, false, false, false, false])
})
