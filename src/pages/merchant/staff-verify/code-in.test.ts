import { expect, test } from 'vitest'
import { codeIn } from './code-in'

test.each([
  ['12345678', '12345678'], [' 12345678 ', '12345678'], ['COUPON:Q96012207302', 'Q96012207302'], ['https://town.example/order?code=1&verify_code=12345678', '12345678'],
  ['https://town.example/order?code=12345678', '12345678'], ['https://town.example/order', 'https://town.example/order'], ['http', 'http'],
])('the code in %s', (scanned, code) => expect(codeIn(scanned)).toBe(code))
