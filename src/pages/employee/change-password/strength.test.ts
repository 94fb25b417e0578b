import { expect, test } from 'vitest'
import { passwordStrength, strengthLook } from './strength'

test.each([['', 0, '弱'], ['123456', 30, '弱'], ['abc123', 50, '中'], ['abcd1234', 70, '强'], ['Abcdefgh123!', 100, '强']])('"%s" scores %i', (password, score, word) => {
  expect([passwordStrength(password), strengthLook(score).word]).toEqual([score, word])
})
