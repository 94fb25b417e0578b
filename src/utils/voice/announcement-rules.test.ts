/*
 * Stores the switch and the quiet hours, then checks whether `mayAnnounce` lets the phone speak at
 * the given minute.
 */
import { expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { mayAnnounce } from './announcement-rules'

// From 22:00 to 08:00 wraps round midnight, so 07:59 is quiet and 08:00 is not. Equal hours
// enclose no minute.
test.each([
  [undefined, undefined, undefined, '03:00', true],
  [false, undefined, undefined, '12:00', false],
  [true, '22:00', '08:00', '22:00', false],
  [true, '22:00', '08:00', '07:59', false],
  [true, '22:00', '08:00', '08:00', true],
  [true, '12:00', '14:00', '13:59', false],
  [true, '12:00', '14:00', '14:00', true],
  [true, '09:00', '09:00', '09:00', true],
])('switch %s, quiet from %s to %s: at %s it may speak: %s', (enabled, start, end, clock, may) => {
  setStorage('merchant_voice_enabled', enabled)
  setStorage('merchant_quiet_hours_start', start)
  setStorage('merchant_quiet_hours_end', end)
  expect(mayAnnounce(new Date(`2026-12-22T${clock}:00`))).toBe(may)
})
