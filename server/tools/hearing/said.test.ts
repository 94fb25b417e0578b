import { expect, test } from 'vitest'
import { measuresIn } from './measures'
import { read } from './said'

const hours = (text: string) => read(text).hours && [read(text).hours!.from / 60, read(text).hours!.to / 60]
const limit = (text: string) => {
  const { limit } = read(text)
  return limit && `${limit.isBelow ? '<' : '>'}${limit.isIncluded ? '=' : ''}${limit.number}`
}

test.each<[string, number[] | undefined]>([
  ['周一到周五九点开门', [9, 10]], ['六点左右', [17.5, 18.5]], ['晚上七点多', [19, 20]], ['三点多少人', [15, 16]], ['晚上十一点到一点', [23, 25]], ['下班以后能去吗', [17, 24]],
  ['坐一下午的店', undefined], ['招工包晚饭', undefined],
])('hours: %s', (text, expected) => expect(hours(text)).toEqual(expected))

test.each([
  ['不低于40', '>=40'], ['五百块往上', '>=500'], ['最多两百', '<=200'], ['五十封顶', '<=50'], ['库存不到四十个', '<40'],
  ['从15涨到16', undefined], ['鸡蛋破了三个', undefined], ['满30减5', undefined],
])('limits: %s', (text, expected) => expect(limit(text)).toBe(expected))

test.each([
  ['4.5分以上', 4.5], ['四点八分的店', 4.8], ['四星以上的火锅', 4], ['八点五分到', undefined],
])('scores: %s', (text, expected) => expect(read(text).score).toBe(expected))

test.each([
  ['还有哪些没回，五星的不用管', '五星'], ['抹茶的不算', '抹茶'], ['除了奶茶还有什么', '奶茶'], ['我就不用管了吧', undefined],
  ['娃对鸡蛋过敏 有什么能吃', '鸡蛋'], ['没鸡蛋的有吗', '鸡蛋'], ['没核销的有吗', undefined],
])('left out: %s', (text, expected) => expect(read(text).without).toBe(expected))

test.each([
  ['三块五', 3.5], ['一块一块的', 1], ['500克', 1], ['三月到期', undefined],
])('measures: %s', (text, expected) => expect(measuresIn(text)[0]?.to).toBe(expected))

test('only what there ever was is all there was', () => {
  expect(['一共卖了多少', '12月以来', '蛋糕可以来拿了'].map(text => read(text).isEver)).toEqual([true, false, false])
})
