import { expect, test } from 'vitest'
import type { SpecGroup } from '../../catalog/products/tables'
import { choicesOf } from './specifications'

const size = (...values: string[]): SpecGroup => ({ name: '尺寸', values })
const colour: SpecGroup = { name: '颜色', values: ['红', '蓝'] }
const before = { groups: [size('S', 'XL')], price: 5000, choices: [{ id: 1, name: 'S', price: 5000 }, { id: 2, name: 'XL', price: 6000 }] }
const offered = (groups: SpecGroup[], price = 5000) => choicesOf({ groups, price }, before).map(({ id, name, price }) => `${id} ${name} ${price}`)

test('a specification keeps its number and its difference from the selling price', () => {
  expect(offered([size('XL', 'M')], 4500)).toEqual(['2 XL 5500', '3 M 4500'])
  expect(offered([size('XL')], 0)).toEqual(['2 XL 1000'])
  expect(offered([])).toEqual([])
})

test('several groups are offered combined, and what stayed keeps its difference there too', () => {
  expect(offered([size('S', 'XL'), colour])).toEqual(['3 S 红 5000', '4 S 蓝 5000', '5 XL 红 6000', '6 XL 蓝 6000'])
})
