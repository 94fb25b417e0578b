/*
 * Checks that the first usable card decides the group for all the others, and that null is
 * dropped.
 */
import { expect, test } from 'vitest'
import { cardGroup } from './card-group'

test.each([
  ['products, also when they have names', [{ type: 'search_product', id: 1, name: '拿铁' }], { products: [{ id: 1, name: '拿铁' }] }],
  ['shops by their type', [{ type: 'search_shop', id: 2 }], { merchants: [{ id: 2 }] }],
  ['what has a name counts as a shop', [{ id: 3, name: '老街面馆' }, {}, null], { merchants: [{ id: 3, name: '老街面馆' }, { id: 0, name: '' }] }],
  ['anything else is kept as it came', [{ title: '天气' }], { cards: [{ title: '天气' }] }],
  ['nothing', [], {}],
])('the first card says what a group is: %s', (_, cards, expected) => {
  const group = cardGroup(cards as Parameters<typeof cardGroup>[0])
  expect(group).toMatchObject(expected)
  // toMatchObject tolerates extra keys, so an expected {} would match any group; comparing the
  // keys rules that out.
  expect(Object.keys(group)).toEqual(Object.keys(expected))
})
