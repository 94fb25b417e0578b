import { expect, test } from 'vitest'
import { choicesOf, usualPrice } from './sizes'

const offered = (price: number, ...groups: string[][]) =>
  choicesOf(groups.map(values => ({ name: '规格', values })), price * 100, [{ id: 1, name: '中杯', price: 0 }]).map(({ id, name, price }) => `${id} ${name} ${price / 100}`)

test('a size costs what stands behind it, else what the product costs', () => {
  expect(offered(12, ['中杯', '大杯 16元', '超大杯：18.5元', '42 15元', '10元'])).toEqual(['1 中杯 12', '2 大杯 16', '3 超大杯 18.5', '4 42 15', '5 10元 10'])
  expect(offered(95, ['面值100元', '面值200元'])).toEqual(['2 面值100元 100', '3 面值200元 200'])
  expect(offered(17, ['小份 8元', '大份 17元', '大杯 １６元', '小杯 -3元'])).toEqual(['2 小份 8', '3 大份 17', '4 大杯 16', '5 小杯 -3元 17'])
  expect(offered(14, ['小碗 6元', '大碗 16元'])).toEqual(['2 小碗 6', '3 大碗 16'])
  expect(offered(12, ['加大杯 16元'])).toEqual(['2 加大杯 16'])
  expect(offered(12)).toEqual([])
})

test('one group names the whole, and no other makes it cheaper', () => {
  const full = ['2 中杯 原味 12', '3 中杯 珍珠 14', '4 大杯 原味 16', '5 大杯 珍珠 18']
  expect(offered(12, ['中杯', '大杯 16元'], ['原味', '珍珠 + 2元'])).toEqual(full)
  expect(offered(12, ['中杯', '大杯 16元'], ['原味', '珍珠 2元'])).toEqual(full)
  expect(offered(12, ['中杯', '大杯 +4元'], ['原味', '珍珠 2元'])).toEqual(full)
  expect(offered(99, ['红'], ['S 89元', 'M'])).toEqual(['2 红 S 89', '3 红 M 99'])
  expect(offered(15, ['不加', '加蛋 2元', '加鸡腿 8元'])).toEqual(['2 不加 15', '3 加蛋 17', '4 加鸡腿 23'])
})

test('who only names what adds sells it without, too', () => {
  expect(offered(14, ['小碗', '大碗 18元'], ['加蛋 +2元'])).toEqual(['2 小碗 不加 14', '3 小碗 加蛋 16', '4 大碗 不加 18', '5 大碗 加蛋 20'])
  expect(offered(7, ['加牛肉 5元'])).toEqual(['2 不加 7', '3 加牛肉 12'])
  expect(offered(15, ['珍珠 2元', '鸡腿 8元'])).toEqual(['2 不加 15', '3 珍珠 17', '4 鸡腿 23'])
})

test.each<[typed: number, usual: number, values: string[]]>([
  [14, 12, ['小碗 12元', '大碗 16元']], [14, 14, ['小碗 12元', '中碗', '大碗 16元']], [14, 14, ['小碗', '大碗 +2元']], [14, 14, ['加蛋 2元']], [14, 14, []],
])('of a product at ¥%d somebody pays ¥%d: %j', (typed, usual, values) => {
  expect(usualPrice(values.length ? [{ name: '规格', values }] : [], typed * 100)).toBe(usual * 100)
})
