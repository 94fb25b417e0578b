import { expect, test } from 'vitest'
import { monthDayText, sinceText, typedYuan, visitAgeText } from './format'

test('a typed sum is read as people write it, and never below zero', () => {
  expect(['88.5', '１，２００', '0', ' 3。456 ', '', ' ', '-5', 'abc', '1.2.3', '1e3', '0x10', '0,500', '1.250,50', '1,250,5', '38元/份'].map(typedYuan)).toEqual([
    88.5, 1200, 0, 3.46, undefined, undefined, undefined, undefined, undefined, undefined, undefined, undefined, undefined, undefined, 38,
  ])
})

test('who came last evening came yesterday', () => {
  const now = new Date(2027, 0, 9, 8).getTime()
  const came = [new Date(2027, 0, 9, 0, 1), new Date(2027, 0, 8, 23, 59), new Date(2027, 0, 7, 9)]
  expect(came.map(time => sinceText(time, monthDayText, now))).toEqual(['今天', '昨天', '2天前'])
  expect(came.map(time => visitAgeText(time, now))).toEqual(['今天', '昨天', '1月7日'])
})
