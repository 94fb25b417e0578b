/*
 * Checks when a message bears a time: a gap of exactly five minutes shows none, one second more
 * shows 09:05.
 */
import { expect, test, vi } from 'vitest'
import { timeAbove } from './time-above'

// The fixed clock makes 03-08 today, so that only the message of 03-07 carries its day.
vi.setSystemTime('2026-03-08T12:00:00')

test.each([
  ['2026-03-08 09:05:00', undefined, '09:05'],
  ['2026-03-07 09:05:00', undefined, '3/7 09:05'],
  ['2026-03-08 09:05:00', '2026-03-08 09:00:00', ''],
  ['2026-03-08 09:05:01', '2026-03-08 09:00:00', '09:05'],
  ['', undefined, ''],
  ['', '2026-03-08 09:00:00', ''],
  ['2026-03-08 09:05:00', '', ''],
])('above a message of "%s" after one of "%s" stands "%s"', (created_at, before, shown) => {
  expect(timeAbove({ created_at }, before === undefined ? undefined : { created_at: before })).toBe(shown)
})
