import { isNotNull } from 'drizzle-orm'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { monthDayText } from '../../../src/shared/format'
import type { MemberId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import { runCommand } from '../../core/commands'
import { DAY, dayAfter, dayOf, startOf } from '../../core/town-time'
import { endIfClaimedNow } from '../../promotion/coupons/record'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { bookPayment, openPayment } from '../payments/settle'
import { finishOrder } from './finish'
import { orders } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Reply = { status: number; msg: string; data: Record<string, unknown> }

async function ask(path: string, body?: object, memberId?: MemberId): Promise<Reply> {
  const token = memberId ? backend.tokens.issue({ kind: 'member', id: memberId }) : ''
  const init = body && { method: 'POST', body: JSON.stringify(body) }
  const response = await fetch(backend.url + path, { ...init, headers: { 'Content-Type': 'application/json', token } })
  return response.json() as Promise<Reply>
}

const newestBooking = () => backend.store.first(orders, [], '-id')
const tomorrow = () => dayAfter(dayOf(), 1)
const when = { booking_date: tomorrow(), booking_time: '18:30' }

test.each<[string, path: string, body: object, booked: object]>([
  ['a confirmed dish with extras', 'booking/submit', {
    business_id: 1, product_id: 101, delivery_type: 'delivery', remark: '快一点', coupon_record_id: null,
    extra_info: {
      business_type: 4, address: '淦河边1号', latitude: 29.85, longitude: 114.32, quantity: 2, contact_phone: '13900000001', taste: '三分糖',
      addons: ['黑糖珍珠'], totalPrice: '34.00',
    },
  }, { type: 4, lines: [{ quantity: 2, choices: ['三分糖', '黑糖珍珠'] }], address: '淦河边1号', phone: '13900000001', remark: '快一点' }],
  ['a confirmed size of a garment', 'booking/submit', {
    business_id: 17, product_id: 1701, delivery_type: 'self', extra_info: { address: '', latitude: null, spec: { id: 4, name: 'XL 码', price: 1 }, quantity: 1 },
  }, { type: 1, lines: [{ choices: ['XL 码'], price: 26900 }], total: 26900 }],
  ['the lines of a cart', 'booking/submit', {
    business_id: 15, delivery_type: 'self', remark: '', total_amount: 90, products: [{ product_id: 1501, quantity: 2, price: 39 }, { product_id: 1506, quantity: 1, price: 12 }],
  }, { total: 9000, lines: [{ productId: 1501 }, { productId: 1506 }] }],
  ['a table', 'food/booking', { business_id: 3, ...when, guests: 5, remark: '靠窗' }, { type: 4, people: 5, lines: [], total: 0, day: when.booking_date, time: '18:30' }],
  ['a dish to the door', 'food/takeaway', {
    business_id: 4, product_id: 401, ...when, booking_time: '11:30', delivery_address: '书台街9号', contact_phone: '13900000001', total_amount: '7',
  }, { address: '书台街9号', lines: [{ productId: 401 }] }],
  ['a service at home', 'service/order', {
    business_id: 31, product_id: 3102, spec_id: '', ...when, contact_phone: '13900000001', service_address: '银泉大道7号',
  }, { type: 3, address: '银泉大道7号' }],
])('%s is booked at the price that the town asks', async (_, path, body, booked) => {
  const { status, data } = await ask(`/api/${path}`, body)
  expect(status).toBe(1)
  expect(newestBooking()).toMatchObject({ id: data.order_id, number: data.order_no, verifyCode: data.verify_code, state: 'booked', ...booked })
  expect(data.verify_code).toMatch(/^\d{8}$/)
})

test.each<[string, path: string, body: object]>([
  ['预约时间已过', 'food/booking', { business_id: 3, booking_date: '2020-01-01', booking_time: '10:00' }],
  ['该时间不营业，营业时间为11:00-23:30', 'food/booking', { business_id: 3, ...when, booking_time: '10:30' }],
  ['只能预约一年以内的时间', 'food/booking', { business_id: 3, ...when, booking_date: '2099-01-01' }],
  ['人数须为1到99的整数', 'food/booking', { business_id: 3, ...when, guests: -3 }],
  ['预约时间有误', 'food/booking', { business_id: 3, booking_date: '明天', booking_time: '10:00' }],
  ['预约时间有误', 'food/booking', { business_id: 3, booking_date: '2099-02-30', booking_time: '10:00' }],
  ['请选择预约时间', 'service/order', { business_id: 23, booking_date: tomorrow() }],
  ['请输入正确的手机号', 'service/order', { business_id: 31, ...when, contact_phone: '1390000000', service_address: '银泉大道7号' }],
  ['地址最多200字', 'service/order', { business_id: 31, ...when, contact_phone: '13900000001', service_address: '长'.repeat(201) }],
  ['请输入正确的手机号', 'food/booking', { business_id: 3, ...when, contact_phone: '139' }],
  ['请输入地址', 'food/takeaway', { business_id: 4, ...when, booking_time: '11:30', contact_phone: '13900000001' }],
  ['商家不存在', 'booking/submit', { business_id: 999 }],
  ['双溪新米不存在或已下架', 'booking/submit', { business_id: 1, product_id: 1501 }],
  ['数量须为1到999的整数', 'booking/submit', { business_id: 1, product_id: 101, extra_info: { quantity: 0 } }],
  ['数量须为1到999的整数', 'booking/submit', { business_id: 15, products: [{ product_id: 1501, quantity: 1000 }] }],
  ['请选择商品', 'booking/submit', { business_id: 15, products: [], total_amount: 0 }],
  ['请选择商品', 'booking/submit', { business_id: 15, extra_info: { quantity: 1 } }],
  ['请选择商品', 'booking/submit', { business_id: 15, ...when, delivery_type: 'delivery', contact_phone: '13900000001', contact_address: '书台街9号' }],
  ['所选技师不在本店', 'booking/submit', { business_id: 23, product_id: 2301, extra_info: { ...when, technician_id: 242 } }],
])('%s: nothing is booked', async (why, path, body) => {
  const before = backend.store.count(orders)
  expect(await ask(`/api/${path}`, body)).toMatchObject({ status: 0, msg: expect.stringContaining(why) })
  expect(backend.store.count(orders)).toBe(before)
})

test('a price that has changed since it was shown is told, and the coupon is still there', async () => {
  const { store } = backend
  const claim = store.add(claims, { couponId: store.add(coupons, { title: '减1元', shopId: 1, kind: 3, value: 100 }).id, memberId: 5, code: '2' })
  const order = (totalPrice: string) => ({
    business_id: 1, product_id: 101, coupon_record_id: claim.id, extra_info: { quantity: 2, addons: ['黑糖珍珠'], totalPrice },
  })
  store.change(products, 101, { price: 1800 })
  expect(await ask('/api/booking/submit', order('33.00'), 5)).toMatchObject({ status: 0, msg: '价格有变动，请确认新的金额', data: { price: 18, addon_total: 2 } })
  expect(await ask('/api/booking/submit', order('39.00'), 5)).toMatchObject({ status: 1 })
  expect(newestBooking()).toMatchObject({ total: 4000, discount: 100, lines: [{ price: 2000, extras: 200 }] })

  const cart = { business_id: 1, products: [{ product_id: 101, quantity: 1, price: 15 }], total_amount: 15 }
  expect(await ask('/api/booking/submit', cart, 5)).toMatchObject({ status: 0, msg: '价格有变动，请确认新的金额' })
})

test('the direct form shows one price, where it shows any', async () => {
  const form = { business_id: 15, product_id: 1501, delivery_type: 'self' }
  const { price } = backend.store.find(products, 1501)!
  expect(await ask('/api/booking/submit', { ...form, total_amount: 9 })).toMatchObject({ status: 0, msg: '价格有变动，请确认新的金额', data: { price: price / 100 } })
  for (const total_amount of [price / 100, 0, undefined]) expect(await ask('/api/booking/submit', { ...form, total_amount })).toMatchObject({ status: 1 })
})

test('what is sold out isn’t booked; what nobody counted is', async () => {
  const order = { business_id: 15, product_id: 1502 }
  backend.store.change(products, 1502, { stock: 0 })
  expect(await ask('/api/booking/submit', order)).toMatchObject({ status: 0, msg: expect.stringContaining('卖完了') })
  backend.store.change(products, 1502, { stock: null })
  expect(await ask('/api/booking/submit', order)).toMatchObject({ status: 1 })
})

test('nobody gets more than there is; orders leave the note as it is, and tell the shop when they want too much together', async () => {
  backend.store.change(products, 1503, { stock: 2 })
  const order = (quantity: number) => ({ business_id: 15, product_id: 1503, spec_id: 1, quantity })
  const cart = { business_id: 15, products: [{ product_id: 1503, quantity: 2 }, { product_id: 1506, quantity: 1 }, { product_id: 1503, quantity: 1 }] }
  const { name } = backend.store.find(products, 1503)!
  expect(await ask('/api/booking/submit', order(3))).toMatchObject({ status: 0, msg: '库存只有2份，要更多请打电话' })
  expect(await ask('/api/booking/submit', cart)).toMatchObject({ status: 0, msg: `${name}库存只有2份，要更多请打电话` })
  const next = async () => {
    const headers = { token: backend.tokens.issue({ kind: 'merchant', id: 2 }) }
    const { data } = await (await fetch(`${backend.url}/api/booking/list?page=1`, { headers })).json()
    return data.list[0].next
  }
  for (const told of [expect.not.stringContaining('库存'), expect.stringContaining(`${name}共订了4份，库存只有2份`)]) {
    expect(await ask('/api/booking/submit', order(2))).toMatchObject({ status: 1 })
    expect(await next()).toEqual(told)
  }
  // Nobody fetches the first of them any more.
  backend.store.change(orders, backend.store.first(orders, { shopId: 15 }, '-id')!.id - 1, { createdAt: new Date(Date.now() - 8 * DAY).toISOString() })
  expect(await next()).not.toContain('库存')
})

test('a booking’s gift holds from its day on, and goes when it is called off; who moved the booking keeps it, and who used it, too', async () => {
  const { store } = backend
  const [days, member] = [20, 7]
  const gift = store.add(coupons, { title: '热敷', shopId: 25, kind: 4, value: 0, validDays: 7 })
  store.change(products, 2502, { giftCouponId: gift.id })
  const held = () => store.all(claims, { couponId: gift.id, memberId: member })
  const book = async (ahead: number, who = member) => (await ask('/api/service/order', { business_id: 25, product_id: 2502, booking_date: dayAfter(dayOf(), ahead), booking_time: '15:00' }, who)).data
  const cancel = (number: unknown) => runCommand(backend, ['cancel-order', String(number), 'yes'])
  const holdsFrom = (ahead: number) => {
    const validFrom = startOf(dayAfter(dayOf(), ahead))
    return { terms: { validFrom }, validUntil: endIfClaimedNow(gift, Date.parse(validFrom)) }
  }

  const first = await book(days)
  expect(first).toMatchObject({ gifts: ['热敷'], gifts_begin: `${monthDayText(dayAfter(dayOf(), days))}起可用` })
  expect(held()).toMatchObject([holdsFrom(days)])
  const moved = await book(days + 1)
  expect(moved).toMatchObject({ gifts: [] })
  cancel(first.order_no)
  expect(held()).toMatchObject([holdsFrom(days + 1)])
  cancel(moved.order_no)
  expect([held(), store.find(coupons, gift.id)!.claimed]).toEqual([[], 0])

  const last = await book(days)
  store.change(claims, { couponId: gift.id }, { usedAt: new Date().toISOString() })
  expect(() => runCommand(backend, ['cancel-order', String(last.order_no)])).toThrow('随订单送的券已经用掉了')
  cancel(last.order_no)
  expect([held().length, (await book(days)).gifts]).toEqual([1, []])

  // Who came before the day has had the massage.
  const early = await book(days, 8)
  finishOrder(store, store.first(orders, { number: String(early.order_no) })!)
  expect(store.first(claims, { couponId: gift.id, memberId: 8 })!.terms!.validFrom).toBeUndefined()
})

test('an order that was called off by phone ends, and its coupon comes back', async () => {
  const { store } = backend
  const coupon = store.add(coupons, { title: '减1元', shopId: 1, kind: 3, value: 100 })
  const claim = store.add(claims, { couponId: coupon.id, memberId: 5, code: 'called-off' })
  const { data } = await ask('/api/booking/submit', { business_id: 1, product_id: 102, coupon_record_id: claim.id }, 5)
  expect(store.find(claims, claim.id)?.usedAt).toBeDefined()
  const cancel = (...words: string[]) => runCommand(backend, ['cancel-order', String(data.order_no), ...words])
  bookPayment(store, openPayment(store, { shopId: 1, memberId: 5, amount: 1600 }, [newestBooking()!]))
  expect(() => cancel()).toThrow(/付过¥16，请商户退给他。.*加上 yes/s)
  expect(cancel('yes')).toContain('用掉的券已退给顾客')
  expect(newestBooking()).toMatchObject({ id: data.order_id, state: 'cancelled' })
  expect(store.find(claims, claim.id)?.usedAt).toBeUndefined()

  const again = await ask('/api/booking/submit', { business_id: 1, product_id: 102, coupon_record_id: claim.id }, 5)
  store.change(claims, claim.id, { validUntil: new Date().toISOString() })
  expect(runCommand(backend, ['cancel-order', String(again.data.order_no), 'yes'])).toContain('用掉的券已经过期')
  for (const number of [String(data.order_no), '12345678']) expect(() => runCommand(backend, ['cancel-order', number])).toThrow(/早就取消了|没有找到订单/)
})

test('a shop that rests takes no orders', async () => {
  backend.store.change(shops, 20, { open: false })
  expect(await ask('/api/booking/submit', { business_id: 20, product_id: 2001 }, 5)).toMatchObject({ status: 0, msg: '商家暂停营业，暂不能预订' })
})

test('a cart orders services too; for the rest the shop calls its member', async () => {
  const cart = { business_id: 31, products: [{ product_id: 3102, quantity: 1, price: 1 }], delivery_type: 'self', remark: '' }
  expect(await ask('/api/booking/submit', cart, 1)).toMatchObject({ status: 1 })
  expect(newestBooking()).toMatchObject({ type: 3, phone: '13800000001', memberId: 1 })
})

test('a coupon is used up by the member who holds it, and a product’s gift comes once', async () => {
  const { store } = backend
  const haircut = store.first(products, isNotNull(products.giftCouponId))!
  const coupon = store.add(coupons, { title: '85折', shopId: haircut.shopId, kind: 2, value: 85 })
  const claim = store.add(claims, { couponId: coupon.id, memberId: 5, code: '1' })
  const body = { business_id: haircut.shopId, product_id: haircut.id, coupon_record_id: claim.id, ...when }

  expect(await ask('/api/booking/submit', body, 6)).toMatchObject({ status: 0, msg: '优惠券不可用' })
  const gift = store.find(coupons, haircut.giftCouponId)!
  expect(await ask('/api/booking/submit', body, 5)).toMatchObject({ status: 1, data: { gifts: [gift.title] } })
  expect(newestBooking()).toMatchObject({ claimId: claim.id, discount: Math.round(haircut.price * 0.15) })
  expect(await ask('/api/booking/submit', body, 5)).toMatchObject({ status: 0, msg: '优惠券已使用或已过期' })

  expect(await ask('/api/booking/submit', { ...body, coupon_record_id: null }, 5)).toMatchObject({ status: 1, data: { gifts: [] } })
  expect(store.count(claims, { couponId: gift.id, memberId: 5 })).toBe(gift.perMember * gift.batchSize)
})

test('a review is seen and counts once it has been published', async () => {
  const review = { business_id: 10, product_id: 1002, score_overall: 1, content: '<b>"50%"</b> 😀', images: ['/media/a.jpg'] }
  const before = (await ask('/api/review/agg/10')).data
  expect(await ask('/api/review/submit', { ...review, score_overall: 6 }, 1)).toMatchObject({ status: 0, msg: '请选择评分' })
  expect(await ask('/api/review/submit', review)).toMatchObject({ status: 0, msg: '请先登录' })
  const { data: { review_id } } = await ask('/api/review/submit', review, 1)
  expect((await ask('/api/review/agg/10')).data).toEqual(before)

  runCommand(backend, ['publish-reviews', String(review_id)])
  expect((await ask('/api/review/agg/10')).data.review_count).toBe(Number(before.review_count) + 1)
  for (const list of ['business/10?page=1&pageSize=20', 'list?product_id=1002', 'list?member_id=1']) {
    const { data } = await ask(`/api/review/${list}`, undefined, 1)
    expect((data.list as object[])[0]).toMatchObject({ content: review.content, images: review.images, nickname: '小安' })
  }
  expect(await ask('/api/review/list?member_id=2', undefined, 1)).toMatchObject({ status: 0 })
})
