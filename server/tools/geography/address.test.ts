import { expect, test } from 'vitest'
import { districtNamed } from './address'

test.each([
  ['咸宁市咸安区淦河大道118号', '421200', '421202'],
  ['赤壁市陆水湖大道3号', '421200', '421281'],
  ['书台街8号', '421200', '421200'],
  ['咸宁市书台街8号', '421202', '421202'],
  ['武汉市洪山区珞喻路1号', '421202', '420111'],
  ['武汉市珞喻路1号', '421202', '420100'],
])('%s, from %s, lies in %s', (address, known, district) => {
  expect(districtNamed(address, known)).toBe(district)
})
