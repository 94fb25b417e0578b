/** The resident, the merchant and the counter read how an order stands from one place: what each kind of order says to both sides. */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import type { NewRow } from '../../core/store'
import { issueCard, useCard } from '../../loyalty/cards/holding'
import { cardTemplates } from '../../loyalty/cards/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { bookPayment, openPayment } from '../payments/settle'
import { finishOrder } from './finish'
import { orderStatus, soonestFirst } from './status'
import { type Order, orders } from './tables'

let backend: RunningBackend
beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  backend.store.change(shops, 1, { hours: '09:30-22:00' })
})
afterEach(() => { vi.useRealTimers() })
afterAll(() => backend.close())

const line = { productId: 101, name: '东西', choices: [], price: 1900, quantity: 1 }
const home = { address: '桂语花园', phone: '13900000001' }
const at = (clock: string, day = '2027-03-10') => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${day}T${clock}`) })
let number = 70000000
function book(order: Partial<NewRow<typeof orders>>): Order {
  const verifyCode = String(number++)
  return backend.store.add(orders, { shopId: 1, memberId: 1, type: 1, lines: [line], total: 1900, verifyCode, number: `20270310${verifyCode}`, ...order })
}
const today = { day: '2027-03-10', time: '10:00' }

test.each<[kind: string, order: Partial<NewRow<typeof orders>>, state: string, resident: string, shop: string, pay: string]>([
  ['goods to pick up', {}, '待到店', '营业时间内来取，要提前做的先打电话', '营业时间内来取。备好货，客人到店出示核销码', '到店付¥19'],
  ['goods to pick up at a time', today, '待到店', '请按时到店核销', '备好货，客人到店出示核销码', '到店付¥19'],
  ['goods delivered', home, '待送达', '送到桂语花园', '送到桂语花园，送到后请客人出示核销码', '送到后付¥19'],
  ['a service in the shop', { type: 2, ...today }, '待到店', '请按时到店核销', '客人到店出示核销码', '到店付¥19'],
  ['a service in the shop, where two come', { type: 2, people: 2, ...today }, '待到店', '请按时到店核销', '客人到店出示核销码', '到店付¥19/份'],
  ['a service at home', { type: 3, ...today, ...home }, '待上门', '今天10:00上门：桂语花园', '今天10:00上门：桂语花园，做完后请客人出示核销码', '上门后付¥19'],
  ['a service from the cart', { type: 2, phone: home.phone }, '待到店', '商家会打电话和您约时间', '请致电客人，约定时间', '到店付¥19'],
  ['a service at home from the cart, without a number', { type: 3 }, '待上门', '请致电商家，约定上门时间和地址', '客人会来电约上门时间和地址', '上门后付¥19'],
  ['food taken away', { type: 4, ...today }, '待到店', '请按时到店核销', '备好货，客人到店出示核销码', '到店付¥19'],
  ['food delivered', { type: 4, ...today, ...home }, '待送达', '今天10:00送到桂语花园', '今天10:00送到桂语花园，送到后请客人出示核销码', '送到后付¥19'],
  ['food for somebody without a login', { type: 4, memberId: undefined, ...home }, '待送达', '送到桂语花园', '客人没有登录，先致电确认再准备。送到桂语花园，送到后请客人出示核销码', '送到后付¥19'],
  ['a table', { type: 4, people: 4, lines: [], total: 0, ...today }, '待到店', '请按时到店核销', '留好位子，客人到店出示核销码', '价格待定'],
])('%s says the same to both sides, until it is written off', (_, fields, state, resident, shop, pay) => {
  at('09:45')
  const { store } = backend
  const order = book(fields)
  const isPriced = order.total > 0
  expect(orderStatus(store, order)).toMatchObject({
    state, next: { resident, shop }, code: order.verifyCode, pay: { resident: pay, shop: isPriced ? pay.replace(/.*付/, '待收') : pay, paid: '' },
  })
  finishOrder(store, order)
  const after = !isPriced ? '价格待定' : pay.endsWith('份') ? '¥19/份' : '共¥19'
  expect(orderStatus(store, store.find(orders, order.id)!)).toMatchObject({ state: '已核销', next: { resident: '订单已完成', shop: '' }, code: '', pay: { resident: after, shop: after } })
})

/** Somebody pays in the app, and says what for. */
const pay = (memberId: number, amount: number, named: Order[] = [], discount = 0) => bookPayment(backend.store, openPayment(backend.store, { shopId: 1, memberId, amount, discount }, named))
const told = (order: Order) => orderStatus(backend.store, backend.store.find(orders, order.id)!).pay

test('a deposit leaves the rest to pay; what was paid for something else covers nothing, and stands nowhere', () => {
  at('12:00')
  const order = book({ memberId: 2, total: 19800 })
  pay(2, 5000, [order])
  pay(2, 20000)
  expect(told(order)).toMatchObject({ resident: '到店付¥148', shop: '待收¥148', paid: '今天12:00在App付过¥50' })
  at('12:30')
  const template = backend.store.add(cardTemplates, { shopId: 1, name: '奶茶卡', kind: 1, price: 10000, value: 100000 })
  useCard(backend.store, issueCard(backend.store, template, { memberId: 2, paid: 10000, method: 'gift' }), { amount: 14800 }, [order])
  const whole = { resident: '共¥198', shop: '共¥198', paid: '今天12:00在App付过¥50，今天12:30用奶茶卡付过¥148' }
  expect(told(order)).toMatchObject(whole)
  finishOrder(backend.store, order)
  expect(told(order)).toMatchObject(whole)
})

test('who pays for two orders at once has paid for both, and for no third that costs the same', () => {
  at('12:00')
  const [tea, cake, third] = [1500, 1700, 1700].map(total => book({ memberId: 5, total }))
  pay(5, 3200, [tea, cake])
  expect([tea, cake, third].map(told)).toMatchObject([
    { shop: '共¥15', paid: '今天12:00在App付过¥32，其中这单¥15' }, { shop: '共¥17', paid: '今天12:00在App付过¥32，其中这单¥17' }, { shop: '待收¥17', paid: '' },
  ])
  const [massage, dinner] = [{ total: 9800 }, { total: 0, lines: [] }].map(fields => book({ memberId: 6, ...fields }))
  pay(6, 30000, [dinner, massage])
  expect([massage, dinner].map(told)).toMatchObject([{ shop: '共¥98' }, { shop: '价格待定', paid: '今天12:00在App付过¥300，其中这单¥202' }])
})

test('where several come for one service, only the shop knows the sum; what was paid stands beside its price', () => {
  at('12:00')
  const order = book({ memberId: 7, type: 2, people: 2, total: 9800 })
  pay(7, 5000, [order])
  expect(told(order)).toMatchObject({ shop: '待收¥98/份', paid: '今天12:00在App付过¥50' })
  pay(7, 14600, [order])
  expect(told(order)).toMatchObject({ resident: '¥98/份', shop: '¥98/份' })
})

test('a coupon on the order and another on its payment are both told', () => {
  at('12:00')
  const order = book({ memberId: 4, total: 3000, discount: 1400 })
  pay(4, 1600, [order], 1400)
  expect(told(order)).toMatchObject({ shop: '共¥16', paid: '今天12:00在App付过，订单用券抵¥14，付款又用券抵¥14，实付¥2' })
})

test('late orders say so and stand first; a delivery waits for the shop to open', () => {
  const { store } = backend
  at('01:00')
  const delivery = book(home)
  expect(orderStatus(store, delivery).next.resident).toBe('商家09:30开门后配送，送到桂语花园')
  const late = book({ type: 2, day: '2027-03-09', time: '18:00' })
  expect(orderStatus(store, late)).toMatchObject({ state: '待到店', isLate: true, next: { resident: '已过预约时间，请联系商家', shop: '已过预约时间，请联系客人' } })
  const forgotten = book({ createdAt: new Date('2027-03-02T12:00').toISOString() })
  expect(orderStatus(store, forgotten)).toMatchObject({ isLate: true, next: { resident: '下单已过一周，请联系商家', shop: '下单已过一周，客人的联系方式已隐藏' } })
  const [evening, morning] = ['18:30', '09:30'].map(time => book({ ...today, time }))
  expect(soonestFirst([delivery, evening, morning, late])).toEqual([late, morning, evening, delivery])
})

test('goods without a price cost nothing that anybody could tell yet', () => {
  const open = { ...line, price: 200, extras: 200 }
  expect(orderStatus(backend.store, book({ lines: [open], total: 200 }))).toMatchObject({ pay: { resident: '到店定价', shop: '到店定价' } })
})
