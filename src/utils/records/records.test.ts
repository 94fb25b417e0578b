import { expect, test } from 'vitest'
import { couponDiscount, couponLine, couponValueText } from '@/shared/coupon'
import { ageText, longAgeText, shortCount } from '@/shared/format'
import { isOpen } from '@/shared/opening-hours'
import { readCoupon } from '@/shared/records/coupon'
import type { Raw } from '@/shared/records/fields'
import { readCardTemplate } from '@/utils/records/card'
import { readMessage } from '@/utils/records/message'
import { readProduct } from '@/utils/records/product'
import { readReview, readReviewAggregate } from '@/utils/records/review'
import { readBusiness } from '@/utils/records/shop'

test('records are read under any of their names, and lists also as text', () => {
  expect(readBusiness({ businessid: 3, businessname: '安家', tags: '茶,甜品', tel: '0715', latitude: '29.8' } as Raw))
    .toMatchObject({ id: 3, name: '安家', tags: ['茶', '甜品'], phone: '0715', latitude: 29.8, business_type: 1 })
  expect(readProduct({ goodsid: 9, title: '面', sell_price: '12.50', thumb: '/a.svg', images: '', addons: '[{"id":1,"name":"蛋"}]', product_type: 'food' } as Raw))
    .toMatchObject({ id: 9, name: '面', price: 12.5, images: ['/a.svg'], addons: [{ id: 1, name: '蛋', price: 0 }], business_type: 4 })
  expect(readCoupon({ coupon_id: 4, money: '5', stock: 10, getnum: 3 })).toMatchObject({ id: 4, discount_value: 5, left: 7 })
  expect(readProduct({ images: '["broken' }).images).toEqual([])
  expect(readProduct({ price: 0, sell_price: 39 })).toMatchObject({ price: 0, original_price: 39 })
  expect(readReview({ images: '["/a.jpg"]', replies: '[{"content":"谢谢"}]' })).toMatchObject({ images: ['/a.jpg'], replies: ['谢谢'] })
  expect(readCardTemplate({ card_name: '卡', face_value: 100, gift_value: '15', total_count: 10 })).toMatchObject({ name: '卡', balance: 115, times: 10 })
})

test('an offer in a message comes as a record or as JSON text; broken text is an offer without a value', () => {
  const offerOf = (extra_data: unknown) => readMessage({ msg_type: 'ad', content: '0', extra_data }).offer
  const extra = { coupon_id: 2, discount_value: 5, value_desc: '红包', is_redpacket: true }
  for (const form of [extra, JSON.stringify(extra)]) expect(offerOf(form)).toMatchObject({ id: 2, discount_value: 5, title: '红包', is_redpacket: true })
  for (const form of ['{broken', undefined, null]) expect(offerOf(form)).toMatchObject({ id: 0, discount_value: 0, is_redpacket: false })
  expect(readMessage({ msg_type: 'text', content: '0', sender_type: 1 })).toMatchObject({ content: '0', by_member: true, offer: undefined })
})

test('review tags come as records, as texts or as JSON text', () => {
  const tags = (tag_top10: unknown) => readReviewAggregate({ tag_top10 }).tag_top10.map(({ tag_name, tag_type, count }) => `${tag_name} ${tag_type} ${count}`)
  expect(tags([{ tag_name: '排队久', tag_type: 'negative', count: 3 }])).toEqual(['排队久 negative 3'])
  expect(tags('[{"tag_name":"新鲜","count":2}]')).toEqual(['新鲜 positive 2'])
  expect(tags(['料足'])).toEqual(['料足 positive 0'])
  expect(tags('[broken')).toEqual([])
})

test.each([
  [{ discount_type: 1, discount_value: 5, min_amount: 20 }, 30, '¥5', '券（满20减5）', 5],
  [{ discount_type: 1, discount_value: 5, min_amount: 20 }, 19, '¥5', '券（满20减5）', 0],
  [{ discount_type: 2, discount_value: 8.5, min_amount: 0 }, 100, '8.5折', '券（8.5折）', 15],
  [{ discount_type: 2, discount_value: 88, min_amount: 0 }, 50, '8.8折', '券（8.8折）', 6],
  [{ discount_type: 3, discount_value: 50, min_amount: 0 }, 30, '¥50', '券（50元）', 30],
  [{ discount_type: 4, discount_value: 9, min_amount: 0 }, 30, '礼品', '券（9元）', 0],
] as const)('%o on a bill of %d reads %s, in a line %s, and takes off %d', (coupon, bill, worded, line, off) => {
  expect(couponValueText(coupon)).toBe(worded)
  expect(couponLine({ title: '券', ...coupon })).toBe(line)
  expect(couponDiscount(coupon, bill)).toBe(off)
})

test.each([
  ['2026-12-22 09:59:30', '刚刚'], ['2026-12-22 11:00:00', '刚刚'], ['2026-12-22 09:01:00', '59分钟前'],
  ['2026-12-22 08:59:00', '1小时前'], ['2026-12-20 10:00:00', '2天前'], ['2026-12-14 10:00:00', '12月14日'], ['never', ''],
])('%s is %s', (time, age) => {
  expect(ageText(time, new Date('2026-12-22T10:00:00').getTime())).toBe(age)
})

test.each([
  ['2026-12-22 10:00:01', '12-22'], ['2026-12-22 09:01:00', '59分钟前'], ['2026-11-23 10:00:00', '29天前'], ['2026-11-2 10:00:00', '11-2'], ['', ''],
])('%s reads %s where days are counted for a month', (time, age) => {
  expect(longAgeText(time, new Date('2026-12-22T10:00:00').getTime())).toBe(age)
})

test.each([[999, '999'], [1000, '1.0k'], [12345, '1.2万']])('%d views are %s', (count, shown) => {
  expect(shortCount(count)).toBe(shown)
})

test.each([
  ['9:00 ~ 21:30', 0, '21:30', true],
  ['9:00 ~ 21:30', 1, '21:31', false],
  ['09:00-12:00,14:00-22:00', 1, '15:00', false],
  ['22:00-02:00', 1, '23:00', true],
  ['22:00-02:00', 1, '02:00', true],
  ['22:00-02:00', 1, '02:01', false],
  ['全天', 2, '03:00', true],
  ['', 0, '12:00', false],
])('a shop with the hours "%s" and status %d is open at %s: %s', (open_time, status, clock, open) => {
  expect(isOpen({ open_time, status }, new Date(`2026-12-22T${clock}:00`))).toBe(open)
})
