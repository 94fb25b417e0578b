import { expect, test } from 'vitest'
import { amountInWords, amountToVoiceTokens } from './spoken-amount'

test.each([
  [0.5, '0 dot 5 yuan', '零点五元'],
  [2, '2 yuan', '两元'],
  [12.05, 'ten 2 dot 0 5 yuan', '十二点零五元'],
  [12.001, 'ten 2 yuan', '十二元'],
  [99.99, '9 ten 9 dot 9 9 yuan', '九十九点九九元'],
  [105, '1 hundred 0 5 yuan', '一百零五元'],
  [115, '1 hundred ten 5 yuan', '一百一十五元'],
  [1005, '1 thousand 0 5 yuan', '一千零五元'],
  [1015, '1 thousand 0 ten 5 yuan', '一千零十五元'],
  [1050, '1 thousand 0 5 ten yuan', '一千零五十元'],
  [2200, '2 thousand 2 hundred yuan', '两千二百元'],
  [10005, '1 ten_thousand 0 5 yuan', '一万零五元'],
  [15005, '1 ten_thousand 5 thousand 0 5 yuan', '一万五千零五元'],
  [12345.6, '1 ten_thousand 2 thousand 3 hundred 4 ten 5 dot 6 yuan', '一万二千三百四十五点六元'],
  [123456, 'ten 2 ten_thousand 3 thousand 4 hundred 5 ten 6 yuan', '十二万三千四百五十六元'],
  [100_000_000, '1 ten_thousand ten_thousand yuan', '一万万元'],
])('%d is read as %s', (amount, tokens, words) => {
  expect(amountToVoiceTokens(amount).join(' ')).toBe(tokens)
  expect(amountInWords(amount)).toBe(words)
})
