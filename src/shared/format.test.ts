import { expect, test } from 'vitest'
import { typedYuan } from './format'

test('a typed sum is read as people write it, and never below zero', () => {
  expect(['88.5', '１，２００', '0', ' 3。456 ', '', ' ', '-5', 'abc', '1.2.3', '1e3', '0x10', '0,500', '1.250,50', '1,250,5', '38元/份'].map(typedYuan)).toEqual([
    88.5, 1200, 0, 3.46, undefined, undefined, undefined, undefined, undefined, undefined, undefined, undefined, undefined, undefined, 38,
  ])
})
