import { expect, test } from 'vitest'
import { Reading } from './reading'

test('who understands more of a sentence leaves less over', () => {
  const mine = new Reading('··用过券的会员买雨伞了吗')
  const theirs = mine.copy()
  expect(mine.take(/用过?券/)?.[0]).toBe('用过券')
  expect([mine.take(/券/), mine.take(/会员/)?.[0], theirs.take(/买/)?.[0]]).toEqual([undefined, '会员', '买'])
  expect(mine.left()).toEqual(['买', '雨伞'])
  expect(mine.explained()).toBeGreaterThan(theirs.explained())
})
