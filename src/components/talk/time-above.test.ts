/*
 * Runs the same messages through `timesAbove` for both sides. Each case lists the times of the
 * messages, then what stands above them for a member and for a shop, '' being no time at all.
 */
import { expect, test, vi } from 'vitest'
import { timesAbove } from './time-above'

// "Yesterday" is counted from the current time, so the clock has to stand still.
vi.setSystemTime('2026-03-08T12:00:00')
const at = (...times: string[]) => times.map(created_at => ({ created_at }))

// In the lively talk no gap before 10:20 exceeds five minutes, so a member sees nothing between; a
// shop sees 10:06, six minutes after the shown 10:00.
test.each([
  ['today', ['2026-03-08 09:05:00'], ['09:05'], ['09:05']],
  ['yesterday', ['2026-03-07 09:05:00'], ['3/7 09:05'], ['昨天 09:05']],
  ['earlier', ['2026-03-06 09:05:00'], ['3/6 09:05'], ['3/6 09:05']],
  ['after exactly five minutes', ['2026-03-08 09:00:00', '2026-03-08 09:05:00'], ['09:00', ''], ['09:00', '']],
  ['after a pause', ['2026-03-08 09:00:00', '2026-03-08 09:05:01'], ['09:00', '09:05'], ['09:00', '09:05']],
  ['in a lively talk', ['2026-03-08 10:00:00', '2026-03-08 10:03:00', '2026-03-08 10:06:00', '2026-03-08 10:20:00'], ['10:00', '', '', '10:20'], ['10:00', '', '10:06', '10:20']],
  ['without times', ['', '2026-03-08 09:05:00', ''], ['', '', ''], ['', '', '']],
])('%s', (_, times, member, shop) => {
  expect(timesAbove(at(...times), 'member')).toEqual(member)
  expect(timesAbove(at(...times), 'shop')).toEqual(shop)
})
