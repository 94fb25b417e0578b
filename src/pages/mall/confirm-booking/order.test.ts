import { expect, test } from 'vitest'
import { maskPhone } from '@/shared/format'
import { readCoupon } from '@/shared/records/coupon'
import { factsOf } from './facts'
import { billOf, bodyOf, readOrder } from './order'

const order = (fields: object) => readOrder(JSON.stringify({ id: '101', name: '面', price: 10, image: '', business_type: 4, business_id: 1, ...fields }))
const coupon = (discount_type: number, discount_value: number, min_amount = 0) => readCoupon({ id: 7, discount_type, discount_value, min_amount })
const contact = { phone: '13800000001', address: '银泉大道7号 桂香苑', door: ' 3栋502', latitude: 29.8, longitude: 114.3 }

test.each([
  ['nothing', undefined, 3000],
  ['money', coupon(1, 5, 30), 2500],
  ['money above a higher minimum', coupon(1, 5, 31), 3000],
  ['a rate', coupon(2, 8.5), 2550],
  ['a gift', coupon(4, 20), 3000],
  ['more than the bill', coupon(3, 99), 0],
])('two portions with extras for 5 each, and %s taken off', (_, taken, toPay) => {
  expect(billOf(order({ quantity: 2, addonTotal: 5 }), taken)).toMatchObject({ goods: 2000, extras: 1000, toPay })
})

test('only what is carried to the customer takes the address that was picked here', () => {
  const extra = (fields: object) => {
    const body = bodyOf(order(fields), contact, undefined)
    return { delivery_type: body.delivery_type, ...JSON.parse(JSON.stringify(body.extra_info)) }
  }
  expect(extra({ business_type: 1, deliveryType: 'pickup', spec: null })).toMatchObject({
    delivery_type: 'delivery', deliveryType: 'pickup', address: '银泉大道7号 桂香苑3栋502', latitude: 29.8, spec: null,
  })
  expect(extra({ foodMode: 'dinein', address: null, people: 3 })).toMatchObject({ delivery_type: 'self', address: '', people: 3, totalPrice: '10.00' })
  expect(extra({ business_type: 3, address: '长安大道1号', phone: '13900000009' })).toMatchObject({ delivery_type: 'self', address: '长安大道1号', phone: '13900000009' })
})

test('what was chosen is told without what wasn’t; a phone number only in part', () => {
  expect(factsOf(order({ foodMode: 'pickup', bookingTime: '12:30', addons: [], people: null, taste: null, note: '少辣' }), '13800000001').map(({ name, value }) => `${name} ${value}`))
    .toEqual(['用餐方式 到店自取', '取餐时间 12:30', '联系电话 138****0001', '备注 少辣'])
  expect(maskPhone('123456')).toBe('123456')
})
