import { expect, test } from 'vitest'
import { benefitsOf, giftCouponsOf, totalGiftValue } from './offer'

test('the gifts are worth their sums; a rate is worded as one and adds nothing', () => {
  const coupons = giftCouponsOf({ newbie_coupons: JSON.stringify([
    { title: '代金券', discount_amount: 5, quantity: 2 }, { name: '满减券', face_value: 3.5 }, { title: '折扣券', discount_type: 2, discount_amount: 8.8 },
  ]) })
  expect(coupons.map(({ value }) => value)).toEqual(['¥5', '¥3.50', '8.8折'])
  expect(totalGiftValue(coupons)).toBe(14)
})

test.each([
  ['none are named', undefined, 3],
  ['the shop has none', [], 0],
  ['they can’t be read', '[{', 0],
  ['they come as text', '[{"name":"生日礼"}]', 1],
])('where %s, so many benefits show', (_, benefits, count) => {
  expect(benefitsOf({ benefits })).toHaveLength(count)
})
