/** Nobody is with two customers at once, and nobody keeps a technician's time from others by what costs nothing. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { shops } from '../../catalog/shops/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { members, merchants } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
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

type Wish = [memberId: number, time: string, more?: { product?: number; technician?: number; day?: number }]

async function book([memberId, booking_time, { product = IN_45_MINUTES, technician = ZHOU, day = 0 } = {}]: Wish): Promise<string> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: memberId }) }
  const body = JSON.stringify({ business_id: SHOP, product_id: product, technician_id: technician, booking_date: days[day], booking_time })
  const { status, msg } = await (await fetch(`${backend.url}/api/service/order`, { method: 'POST', headers, body })).json()
  return status === 1 ? 'booked' : msg
}

const times = ['15:00', '15:45', '16:30', '17:15', '18:00']
const taken = (time: string) => `小周师傅${time}已有预约，请换个时间或技师`

test.each<[string, earlier: Wish[], wish: Wish, answer: string]>([
  ['the same minute', [[1, '19:30']], [2, '19:30'], taken('19:30')],
  ['while the longer service goes on', [[1, '18:30', { product: IN_90_MINUTES }]], [2, '19:30'], taken('18:30')],
  ['a longer one, into the next', [[1, '19:30']], [2, '18:30', { product: IN_90_MINUTES }], taken('19:30')],
  ['as the other one ends', [[1, '18:45']], [2, '19:30'], 'booked'],
  ['past midnight', [[1, '23:50']], [2, '00:10', { day: 1 }], taken('23:50')],
  ['with somebody else', [[1, '19:30']], [2, '19:30', { technician: CHEN }], 'booked'],
  ['half an hour later than oneself, and what one had is kept', [[1, '19:30'], [1, '20:00']], [2, '19:00'], taken('19:30')],
  ['the first of a family', times.map(time => [3, time]), [2, times[0]], taken(times[0])],
  ['more than a family, with whomever', times.map(time => [4, time]), [4, '19:30', { technician: CHEN, day: 1 }], '您在这里已约了5次，再约请致电商家'],
  ['with one of the two whom a couple has booked', [[1, '19:30'], [1, '19:30', { technician: CHEN }]], [2, '19:30'], taken('19:30')],
  ['as a made-up guest', [], [GUEST, '19:30'], '游客暂不能使用此功能，请先注册'],
  ['for all who called the shop', times.map(time => [OWNER, time]), [OWNER, '22:30'], 'booked'],
  ['for two of them at once', [[OWNER, '19:30']], [OWNER, '19:30'], taken('19:30')],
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
