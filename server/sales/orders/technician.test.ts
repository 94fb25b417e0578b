/** Nobody is with two customers at once, and nobody keeps a technician's time from others by what costs nothing. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { members, merchants } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orderStatus, shopStatusOf } from './status'
import { orders } from './tables'

const SHOP = 25
const [CHEN, ZHOU] = [251, 252]
const [IN_45_MINUTES, IN_90_MINUTES] = [2501, 2503]
const GUEST = 901
const OWNER = 902
const days = [1, 2].map(days => dayAfter(dayOf(), days))

let backend: RunningBackend
beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  store.change(shops, SHOP, { hours: '10:00-02:00' })
  store.add(members, { id: GUEST, nickname: '游客', guestDevice: 'a phone' })
  store.add(members, { id: OWNER, nickname: '店主' })
  store.change(merchants, { shopId: SHOP }, { memberId: OWNER })
})
beforeEach(() => { backend.store.remove(orders, { shopId: SHOP }) })
afterAll(() => backend.close())

type Wish = [memberId: number | undefined, time: string, more?: { product?: number; technician?: number; day?: number }]

async function book([memberId, booking_time, { product = IN_45_MINUTES, technician = ZHOU, day = 0 } = {}]: Wish): Promise<string> {
  const headers = { 'Content-Type': 'application/json', token: memberId ? backend.tokens.issue({ kind: 'member', id: memberId }) : '' }
  const body = JSON.stringify({ business_id: SHOP, product_id: product, technician_id: technician, booking_date: days[day], booking_time })
  const { status, msg } = await (await fetch(`${backend.url}/api/service/order`, { method: 'POST', headers, body })).json()
  return status === 1 ? 'booked' : msg
}

const taken = (time: string) => `小周师傅${time}已有预约，请换个时间或技师`

test.each<[string, earlier: Wish[], wish: Wish, answer: string]>([
  ['the same minute', [[1, '19:30']], [2, '19:30'], taken('19:30')],
  ['the same minute, without a login', [[1, '19:30']], [undefined, '19:30'], taken('19:30')],
  ['while the longer service goes on', [[1, '18:30', { product: IN_90_MINUTES }]], [2, '19:30'], taken('18:30')],
  ['a longer one, into the next', [[1, '19:30']], [2, '18:30', { product: IN_90_MINUTES }], taken('19:30')],
  ['as the other one ends', [[1, '18:45']], [2, '19:30'], 'booked'],
  ['past midnight', [[1, '23:50']], [2, '00:10', { day: 1 }], taken('23:50')],
  ['with somebody else', [[1, '19:30']], [2, '19:30', { technician: CHEN }], 'booked'],
  ['a time that its resident has moved by half an hour', [[1, '19:30'], [1, '20:00']], [2, '19:00'], 'booked'],
  ['the first of a family', [[3, '19:30'], [3, '20:15'], [3, '21:00']], [2, '19:30'], taken('19:30')],
  ['an evening that somebody has filled', [[3, '18:45'], [3, '19:30'], [3, '20:15'], [3, '21:00']], [2, '19:30'], 'booked'],
  ['with one of the two whom a couple has booked', [[1, '19:30'], [1, '19:30', { technician: CHEN }]], [2, '19:30'], taken('19:30')],
  ['half an hour later than oneself', [[1, '19:30']], [1, '19:45'], 'booked'],
  ['what only guests have booked', [[undefined, '19:30'], [GUEST, '19:30']], [2, '19:30'], 'booked'],
  ['for one of those who called the shop', [[OWNER, '19:30'], [OWNER, '21:00']], [2, '19:30'], taken('19:30')],
])('%s', async (_, earlier, wish, answer) => {
  for (const other of earlier) expect(await book(other)).toBe('booked')
  expect(await book(wish)).toBe(answer)
})

test('what was called off or is done keeps nobody away', async () => {
  for (const state of ['cancelled', 'done'] as const) {
    expect(await book([1, '19:30'])).toBe('booked')
    backend.store.change(orders, { shopId: SHOP }, { state })
  }
  expect(await book([2, '19:30'])).toBe('booked')
})

test('who moved their booking may still come for the former time: where somebody else has it now, both sides read who calls whom', async () => {
  const { store } = backend
  for (const wish of [[1, '19:30'], [1, '20:00'], [2, '19:00']] as Wish[]) await book(wish)
  const statusOf = shopStatusOf(store, SHOP)
  const all = store.all(orders, { shopId: SHOP }, { order: 'id' })
  const clash = expect.stringContaining('小周师傅19:00另有客人，请致电改时间') as string
  expect(all.map(order => statusOf(order).next)).toEqual([clash, ...Array(2).fill(expect.not.stringContaining('另有客人'))])
  expect(all.map(order => orderStatus(store, order).next.resident)).toEqual(['小周师傅19:00另有客人，请致电商家改时间', '请按时到店核销', '请按时到店核销'])
})
