import { expect, test } from 'vitest'
import { choicesOf, faultIn } from './sizes'

const named = (groups: string[][]) => groups.map(values => ({ name: '规格', values }))
const offered = (price: number, ...groups: string[][]) => choicesOf(named(groups), price * 100).map(({ name, price }) => `${name} ${price / 100}`)

test('each combination has its price, and none is read from a name', () => {
  expect(offered(12, ['中杯', '大杯\n16'], ['原味', '珍珠\n+2'])).toEqual(['中杯 原味 12', '中杯 珍珠 14', '大杯 原味 16', '大杯 珍珠 18'])
  expect(offered(19.9, ['大杯 16元', '面值 100元', '小杯\n9.5'])).toEqual(['大杯 16元 19.9', '面值 100元 19.9', '小杯 9.5'])
  // Who only names extras also sells it without.
  expect(offered(14, ['加蛋\n+2'])).toEqual(['不加 14', '加蛋 16'])
  expect(offered(12)).toEqual([])
})

test('who had chosen what is gone gets nothing else for it', () => {
  const [first, second] = choicesOf(named([['红', '黑']]), 900)
  const [, green] = choicesOf(named([['红', '绿']]), 900, choicesOf(named([['红']]), 900, [first, second]))
  expect(choicesOf(named([['红']]), 800, [first, second])).toEqual([{ ...first, price: 800 }])
  expect(green.id).not.toBe(second.id)
})

test.each<[why: string | undefined, price: number, groups: string[][]]>([
  [undefined, 14, [['小碗\n12', '中碗', '大碗\n16'], ['加蛋\n+2']]],
  ['售价要和其中一种规格的价格一样', 10, [['小碗\n12', '大碗\n16']]],
  ['加价的要写加号，如“+2”', 12, [['中杯', '大杯\n16'], ['原味', '珍珠\n2']]],
  ['规格不能重名', 12, [['大杯\n16', '大杯\n18', '中杯']]],
  ['规格组合不能超过100种', 12, Array(30).fill(['加蛋\n+1'])],
  ['规格名称连起来不能超过100字', 12, [['长'.repeat(60)], ['长'.repeat(60)]]],
])('%s: at ¥%d', (why, price, groups) => {
  expect(faultIn(named(groups), price * 100)).toBe(why)
})
