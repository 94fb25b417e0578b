/*
 * Checks how replies become the app's records, and how coupons and times are worded. The readers
 * get fields under alternative names, numbers as text and lists as text; tables of cases cover the
 * rest.
 */
import { expect, test } from 'vitest'
import { couponDiscount, couponValueText } from './coupon'
import { ageText } from './format'
import { readBusiness, readCoupon, readProduct } from './records'

test('records are read under any of their names, and lists also as text', () => {
  expect(readBusiness({ businessid: 3, businessname: '安家', tags: '茶,甜品', tel: '0715', latitude: '29.8' }))
    .toMatchObject({ id: 3, name: '安家', tags: ['茶', '甜品'], phone: '0715', latitude: 29.8, business_type: 1 })
  expect(readProduct({ goodsid: 9, title: '面', sell_price: '12.50', thumb: '/a.svg', images: '', addons: '[{"id":1,"name":"蛋"}]', product_type: 'food' }))
    .toMatchObject({ id: 9, name: '面', price: 12.5, images: ['/a.svg'], addons: [{ id: 1, name: '蛋', price: 0 }], business_type: 4 })
  // 10 in stock less 3 taken leaves 7.
  expect(readCoupon({ coupon_id: 4, money: '5', stock: 10, getnum: 3 })).toMatchObject({ id: 4, discount_value: 5, left: 7 })
  expect(readProduct({ images: '["broken' }).images).toEqual([])
})

// Type 2 states what is still paid: 8.5 and 85 mean the same scale, so 88 on a bill of 50 takes
// off 6. Type 3 takes off no more than the bill.
test.each([
  [{ discount_type: 1, discount_value: 5, min_amount: 20 }, 30, '¥5', 5],
  [{ discount_type: 1, discount_value: 5, min_amount: 20 }, 19, '¥5', 0],
  [{ discount_type: 2, discount_value: 8.5, min_amount: 0 }, 100, '8.5折', 15],
  [{ discount_type: 2, discount_value: 88, min_amount: 0 }, 50, '8.8折', 6],
  [{ discount_type: 3, discount_value: 50, min_amount: 0 }, 30, '¥50', 30],
  [{ discount_type: 4, discount_value: 9, min_amount: 0 }, 30, '礼品', 0],
] as const)('%o on a bill of %d reads %s and takes off %d', (coupon, bill, worded, off) => {
  expect(couponValueText(coupon)).toBe(worded)
  expect(couponDiscount(coupon, bill)).toBe(off)
})

// Measured from 10:00 on 22 December; a time still to come reads like one just past.
test.each([
  ['2026-12-22 09:59:30', '刚刚'], ['2026-12-22 11:00:00', '刚刚'], ['2026-12-22 09:01:00', '59分钟前'],
  ['2026-12-22 08:59:00', '1小时前'], ['2026-12-20 10:00:00', '2天前'], ['2026-12-14 10:00:00', '12月14日'], ['never', ''],
])('%s is %s', (time, age) => {
  expect(ageText(time, new Date('2026-12-22T10:00:00').getTime())).toBe(age)
})
