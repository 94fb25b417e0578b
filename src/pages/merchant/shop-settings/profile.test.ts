import { expect, test } from 'vitest'
import { profileOf, readProfile } from './profile'

test.each([
  ['09:00 - 21:00', ['09:00', '21:00'], {}, '09:00-21:00'],
  ['08:00-12:00-14:00', ['', ''], {}, '08:00-12:00-14:00'],
  ['08:00-12:00-14:00', ['', ''], { open_time: '10:00' }, '08:00-12:00-14:00'],
  ['全天', ['', ''], { open_time: '10:00', close_time: '20:00' }, '10:00-20:00'],
  ['', ['', ''], { open_time: '10:00' }, ''],
])('hours "%s" show as %j; with %j picked they go out as "%s"', (business_hours, shown, picked, sent) => {
  const form = readProfile({ business_hours } as Parameters<typeof readProfile>[0])
  expect([form.open_time, form.close_time]).toEqual(shown)
  expect(profileOf({ ...form, ...picked }).business_hours).toBe(sent)
})
