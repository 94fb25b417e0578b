import { expect, test } from 'vitest'
import { expiryOf, type HeldCoupon, valueOf } from './held-coupon'

const now = Date.parse('2026-12-23T08:00:00Z')
const ends = (days: number) => ({ valid_end: new Date(now + days * 86400000).toISOString() }) as HeldCoupon

test.each([
  [0.2, '今天过期'], [3.2, '3天后过期'], [7, '7天后过期'], [8, '12月31日到期'], [-1, '已过期'],
])('a coupon that ends in %s days reads "%s"', (days, text) => expect(expiryOf(ends(days), now).text).toBe(text))

test.each([
  [1, undefined, '¥0'], [2, 8.5, '8.5折'], [4, 0, '礼品'], [5, 3, '优惠'],
])('kind %s with the value %s reads "%s"', (type_code, discount_value, text) =>
  expect(Object.values(valueOf({ type_code, discount_value } as HeldCoupon)).join('')).toBe(text))
