/*
 * Checks how a town's idea of where it lies changes once shops are added far from the known
 * district centres. All steps share one store, so the order of expectations and `addShop` calls
 * matters.
 */
import { expect, test } from 'vitest'
import { addShop } from '../../catalog/shops/changes'
import { openTown } from '../../runtime/town'
import { districtAt, homeOf, placeWithin } from './whereabouts'

test('a town lies where its shops are, also far from every district whose centre is known', () => {
  const town = openTown(undefined, false)
  const chengdu = { latitude: 30.641, longitude: 104.043 }
  expect([districtAt(town, chengdu), homeOf(town)]).toEqual([undefined, '421200'])

  addShop(town, 1, { name: '张姐牛肉面', type: 4, categoryId: 1, districtCode: '510107', ...chengdu })
  addShop(town, 2, { name: '只知道城市', type: 4, categoryId: 1, districtCode: '510100', latitude: 30.66, longitude: 104.06 })
  addShop(town, 3, { name: '李哥面馆', type: 4, categoryId: 1, districtCode: '510107' })
  // The first position is nearer to the shop that knows only its city, 510100, but a full district
  // code goes first.
  expect([{ latitude: 30.7, longitude: 104.1 }, { latitude: 29.85, longitude: 114.32 }, { latitude: 39.9, longitude: 116.4 }].map(place => districtAt(town, place))).toEqual(['510107', '421202', undefined])
  expect([homeOf(town), placeWithin(town, '510107')]).toEqual(['510107', chengdu])
})
