import { expect, test } from 'vitest'
import { choicesOf, faultIn, keptValue, readValue } from './sizes'

const named = (groups: string[][]) => groups.map(values => ({ name: '规格', values }))
const offered = (price: number, ...groups: string[][]) =>
  choicesOf(named(groups), price * 100, [{ id: 1, name: '中杯', price: 0 }]).map(({ id, name, price }) => `${id} ${name} ${price / 100}`)

test('a value is kept with its price, and read as it was typed', () => {
  for (const kept of ['中杯', '大杯 16元', '珍珠 +2.5元', '面值100元', '10 斤 72元']) expect(keptValue(readValue(kept))).toBe(kept)
  expect(readValue('10 斤 72元')).toEqual({ name: '10 斤', price: '72' })
})

test('each combination has its price', () => {
  expect(offered(12, ['中杯', '大杯 16元'], ['原味', '珍珠 +2元'])).toEqual(['2 中杯 原味 12', '3 中杯 珍珠 14', '4 大杯 原味 16', '5 大杯 珍珠 18'])
  // Who only names extras also sells it without.
  expect(offered(14, ['加蛋 +2元'])).toEqual(['2 不加 14', '3 加蛋 16'])
  expect(offered(12, ['中杯 12元', '大杯 +4元'])).toEqual(['1 中杯 12', '2 大杯 16'])
  expect(offered(12)).toEqual([])
  expect(faultIn(named([['中杯 19.90元', '大杯 22元'], ['不加', '珍珠 +2元']]), 1990)).toBeUndefined()
})

test.each<[why: string, groups: string[][]]>([
  ['“珍珠”比售价低：加价请写“+2”', [['原味', '珍珠 2元']]], ['“大杯16元”卖多少钱', [['大杯16元']]], ['“大碗”和“牛肉”不能都是总价', [['小碗', '大碗 12元'], ['不要', '牛肉 10元']]],
])('asked at ¥8: %s', (why, groups) => {
  expect(faultIn(named(groups), 800)).toContain(why)
})
