import { expect, test, vi } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { isCouponClaimed, markCouponClaimed } from './claimed-coupons'

test('the newest 200 claims are remembered, each once, by the text of their id', () => {
  for (let id = 1; id <= 201; id++) markCouponClaimed(id)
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
  markCouponClaimed(5)
  expect(isCouponClaimed(5)).toBe(false)
})
