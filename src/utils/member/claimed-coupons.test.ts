/*
 * Runs the claims through phone storage and `authStore` together, because whose claims are seen
 * depends on who is logged in at that moment. The tests mark ids, switch accounts and read back,
 * both by `isCouponClaimed` and from the stored record. Only `console.warn` is replaced.
 */
import { expect, test, vi } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { authStore } from '@/utils/identity/auth'
import { isCouponClaimed, markCouponClaimed } from './claimed-coupons'
import { takeMemoriesAlong } from './own-memory'

test('the newest 200 claims are remembered, each once, by the text of their id', () => {
  for (let id = 1; id <= 201; id++) markCouponClaimed(id)
  // The number 201 is already there, so its text adds nothing. Counted twice, it would push out 2
  // as well.
  markCouponClaimed('201')
  expect(isCouponClaimed(1)).toBe(false)
  expect(isCouponClaimed('2')).toBe(true)
  expect(getStorage<{ couponIds: string[] }>('claimed_coupon_ids')!.couponIds).toHaveLength(200)
})

test('a memory stored as text is read; one that can’t be read counts as empty', () => {
  setStorage('claimed_coupon_ids', '{"couponIds":["3"],"updatedAt":1}')
  markCouponClaimed(4)
  expect([isCouponClaimed(3), isCouponClaimed(4), isCouponClaimed(undefined)]).toEqual([true, true, false])

  vi.spyOn(console, 'warn').mockImplementation(() => {})
  setStorage('claimed_coupon_ids', 'no json')
  // Parsing throws before anything is written, so 5 isn't remembered.
  markCouponClaimed(5)
  expect(isCouponClaimed(5)).toBe(false)
})

test('on a family’s phone each finds their own claims; a guest’s go along with their login, and a former account’s into the new one', () => {
  const claimed = () => [11, 12, 13, 14].filter(isCouponClaimed)
  const logIn = (account: string) => authStore.loginMember(account.padEnd(20, '.'), {})
  markCouponClaimed(11)
  logIn('mother')
  markCouponClaimed(12)
  expect(claimed()).toEqual([11, 12])
  logIn('son')
  expect(claimed()).toEqual([])
  markCouponClaimed(13)
  authStore.logoutMember()
  markCouponClaimed(14)
  logIn('mother')
  expect(claimed()).toEqual([11, 12, 14])
  // Marks the mother's 11, 12 and 14 as a guest's, so the son's login joins them to his 13.
  takeMemoriesAlong()
  logIn('son')
  expect(claimed()).toEqual([11, 12, 13, 14])
})
