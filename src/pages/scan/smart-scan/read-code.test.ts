/*
 * Runs sample texts through `readSmartCode` and compares only the fields that a row names, so a
 * row may leave out the code or address it yields.
 */
import { expect, test } from 'vitest'
import { readSmartCode } from './read-code'

// Several rows fit more than one kind and so pin the order of the checks: the staff link also
// holds `/pay/7`, and the `verify_code=42` link also holds `/pay/1`. Where a payment link names
// two shops, the path's 7 wins over the query's 5.
test.each<[string, object]>([
  ['12345678', { type: 'write-off', code: '12345678' }],
  ['1234 5678', { type: 'write-off', code: '12345678' }],
  ['https://any.example/pay/1?verify_code=42', { type: 'write-off', code: '42' }],
  ['COUPON:  AB12 ', { type: 'coupon', code: 'AB12' }],
  ['q96012 207302', { type: 'coupon' }],
  ['MC3905241516', { type: 'card' }],
  ['https://any.example/staff/BS_a1b2c3/pay/7', { type: 'staff' }],
  ['BS_abcdef', { type: 'staff', code: 'BS_abcdef' }],
  ['dyfo://pay?business_id=5', { type: 'payment', shop: '5' }],
  ['dyfo://pay/pay/7?business_id=5', { type: 'payment', shop: '7' }],
  ['https://any.example/pay/88', { type: 'payment', shop: '88' }],
  ['dyfo://page/pages/mall/business-detail?id=3', { type: 'page', route: '/pages/mall/business-detail?id=3' }],
  ['https://town.example/news', { type: 'link' }],
  ['httpx://elsewhere', { type: 'unknown' }],
  ['dyfo://member/join?business_id=1', { type: 'join', shop: '1' }],
  ['https://town.test/#/pages/member/join-preview?business_id=1', { type: 'join', shop: '1' }],
  ['123456789', { type: 'payment', shop: '123456789' }],
  ['BS_abcdef123', { type: 'unknown' }],
])('%s', (text, code) => expect(readSmartCode(text)).toMatchObject(code))
