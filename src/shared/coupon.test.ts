import { expect, test } from 'vitest'
import { expiryText } from './coupon'

const now = new Date(2026, 11, 23, 10).getTime()
const inHours = (hours: number) => new Date(now + hours * 3600000).toISOString()

test.each([
  ['', '长期有效'], [inHours(-1), '已过期'], [inHours(13), '今天过期'], [inHours(37), '1天后过期'], [inHours(7 * 24), '7天后过期'], [inHours(8 * 24), '12月31日过期'],
])('a coupon that ends at %s reads %s', (end, text) => {
  expect(expiryText(end, now)).toBe(text)
})
