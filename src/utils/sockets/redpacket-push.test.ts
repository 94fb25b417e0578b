/*
 * Runs the red packet push on fake time with a faked backend, and collects what it emits in
 * `offered`. Each test makes its own push, so no memory of shown coupons passes between them. The
 * steps of time follow the delays in the code: five seconds, then two minutes for each further
 * poll.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { off, on } from '@/platform/events'
import { setStorage } from '@/platform/storage'
import type { LuckyBagItem } from '@/types/offer'
import { authStore } from '@/utils/identity/auth'
import { markCouponClaimed } from '@/utils/member/claimed-coupons'
import { privacySwitches } from '@/utils/privacy-switches'
import { createRedpacketPush } from './redpacket-push'

let offered: LuckyBagItem[]
let list: object[]

beforeEach(() => {
  // Fakes `Date` along with the timers; the push needs both, as it measures by the clock how long
  // ago a coupon was offered.
  vi.useFakeTimers()
  offered = []
  list = [{ coupon_id: 5 }]
  authStore.loginMember('m')
  on<LuckyBagItem>('show-global-redpacket', item => offered.push(item))
  // Reads `list` at each request, so a test can change the answer between two polls.
  vi.stubGlobal('fetch', async () => {
    return new Response(JSON.stringify({ status: 1, data: { list } }))
  })
})
afterEach(() => {
  off('show-global-redpacket')
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the first offer comes after five seconds, and again only after three minutes', async () => {
  const push = createRedpacketPush()
  push.start()
  await vi.advanceTimersByTimeAsync(3000)
  // Stopping at 3 s drops the first wait; the new one runs its full five seconds and ends at 8 s.
  push.stop()
  push.start()
  await vi.advanceTimersByTimeAsync(4999)
  expect(offered).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(offered).toEqual([expect.objectContaining({ coupon_id: 5, business_name: '附近商家', title: '现金红包', discount_value: 0 })])
  // The poll 120 s after the offer is still within the 180 s and stays silent; the next, at 240 s,
  // offers the coupon again.
  await vi.advanceTimersByTimeAsync(120000)
  expect(offered).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(120000)
  expect(offered).toHaveLength(2)
  push.stop()
})

test('nothing is offered to a guest, to whom has switched it off, nor what was claimed already', async () => {
  markCouponClaimed(5)
  const push = createRedpacketPush()
  push.start()
  await vi.advanceTimersByTimeAsync(5000)
  // Each step has a fresh id and a single reason to stay silent: here the backend's own mark.
  list = [{ coupon_id: 6, is_claimed: true }]
  await vi.advanceTimersByTimeAsync(120000)
  list = [{ coupon_id: 7 }]
  setStorage(privacySwitches.offers, false)
  await vi.advanceTimersByTimeAsync(120000)
  // Switched on again, so that the logout alone holds the next offer back.
  setStorage(privacySwitches.offers, true)
  authStore.logoutMember()
  await vi.advanceTimersByTimeAsync(120000)
  expect(offered).toEqual([])
  push.stop()
})
