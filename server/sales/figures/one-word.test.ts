/** One word, one number: a shop's week, and every call that speaks of it. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import { daysAgo } from '../../core/sample/dates'
import { dayAfter, dayOf, startOf } from '../../core/town-time'
import { members, merchants } from '../../identity/accounts/tables'
import { issueCard, useCard } from '../../loyalty/cards/holding'
import { cardTemplates } from '../../loyalty/cards/tables'
import { joinShop, leaveShop } from '../../loyalty/members/membership'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../orders/tables'
import { bookPayment, openPayment } from '../payments/settle'
import { shopFigures } from '.'
import { placesOf, toldOf } from './one-word'

let backend: RunningBackend
let merchant: number
let shopId: number
/** Who they are to the shop, by what they do there. */
const people: Record<string, number> = {}

interface Reply { status: number; data: any } // eslint-disable-line @typescript-eslint/no-explicit-any

async function ask(path: string, body?: object, kind: 'merchant' | 'member' | 'partner' | 'employee' = 'merchant', id = kind === 'merchant' ? merchant : 1) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return (await response.json() as Reply).data
}

beforeAll(async () => {
  backend = await startBackend({ port: 0, secret: 'test' })
  const { store } = backend
  shopId = store.add(shops, { name: '一周小店', type: 4, categoryId: 17, createdAt: daysAgo(400) }).id
  merchant = store.add(merchants, { name: '小周', phone: '13800000099', username: 'week', passwordHash: '', shopId }).id

  const pay = (memberId: number, yuan: number, daysOld: number, fields = {}) =>
    bookPayment(store, openPayment(store, { shopId, memberId, amount: yuan * 100, createdAt: daysAgo(daysOld), ...fields }), daysAgo(daysOld))
  const join = (name: string, joinedAt: string, purchases: [yuan: number, daysOld: number][] = []) => {
    people[name] = store.add(members, { nickname: name }).id
    joinShop(store, shopId, people[name], { joinedAt })
    for (const [yuan, daysOld] of purchases) pay(people[name], yuan, daysOld)
  }
  join('big spender', daysAgo(300), [[400, 40], [300, 10], [200, 2]])
  join('regular', daysAgo(200), [[20, 12], [20, 5]])
  join('sleeper', daysAgo(200), [[20, 90]])
  join('lost one', daysAgo(300), [[20, 200]])
  join('last month’s', new Date(Date.parse(startOf(`${dayOf().slice(0, 7)}-01`)) - 1000).toISOString())
  join('today’s', daysAgo(0))
  join('gone', daysAgo(200), [[900, 3]])

  const [coupon] = [1, 2, 3].map(() => store.add(coupons, { shopId, title: '满减券', kind: 1, value: 500 }))
  for (const name of ['big spender', 'regular', 'sleeper']) giveCoupon(store, coupon, people[name])
  const code = store.first(claims, { memberId: people['big spender'] })!.code
  await ask('merchant-coupon/verify', { coupon_code: code })
  const { id: claimId } = store.first(claims, { memberId: people.regular })!
  store.change(claims, claimId, { usedAt: daysAgo(0), usedShopId: shopId })

  const order = (day: string, fields = {}) => store.add(orders, {
    number: '', verifyCode: String(90000000 + store.count(orders)), shopId, memberId: people.regular, type: 4, total: 2000, day, ...fields,
  })
  order(dayOf(), { claimId, discount: 500 })
  order(dayAfter(dayOf(), 1))
  order(dayAfter(dayOf(), 2), { state: 'cancelled' })
  order(dayOf(), { createdAt: daysAgo(2) })

  const card = issueCard(store, store.add(cardTemplates, { shopId, name: '储值卡', kind: 1, price: 10000, value: 10000 }), { memberId: people.regular, paid: 10000, method: 'wechat' })
  useCard(store, card, { amount: 1000 })
  // A big bill of which next to nothing is paid.
  bookPayment(store, openPayment(store, { shopId, amount: 9000000, discount: 8999900 }))
  await ask('member-tags/ai-tag', {})
  pay(people['today’s'], 1000, 0)
  leaveShop(store, shopId, people.gone)
})
afterAll(() => backend.close())

test.each([
  ['今日订单', 3],
  ['订单, 7 days', 4],
  ['本月新增', 1],
  ['新客, as a stage', 2],
  ['沉睡, as a stage', 1],
  ['沉睡, over 60 days', 2],
  ['活跃率', 33],
  ['高价值', 33],
  ['标签会员', 5],
  ['领取', 3],
  ['核销', 2],
  ['客单价', 370.17],
  ['累计省钱', 5],
  ['积分', 50],
] as const)('%s is %d wherever it stands', async (word, number) => {
  const told = await toldOf(placesOf(ask, people.regular, 6)[word])
  expect(told).toEqual(Object.fromEntries(Object.keys(told).map(place => [place, number])))
})

test('a shop stands before those that were paid less, whatever their bills said', async () => {
  const { store } = backend
  const from = dayAfter(dayOf(), -6)
  const takings = store.all(shops).map(({ id }) => shopFigures(store, id, from, dayOf()).takings)
  const own = shopFigures(store, shopId, from, dayOf()).takings
  const [{ percent }] = (await ask('command-center/business-summary')).peerBenchmark
  expect(percent).toBe(Math.round(takings.filter(sum => sum < own).length / takings.length * 100))
})

test('"预订最多" is what was booked most often, whatever it costs', async () => {
  const { store } = backend
  const [cut, colour] = ([['剪发', 3000], ['染发', 90000]] as const).map(([name, price]) => store.add(products, { shopId, name, type: 4, price }))
  for (const { id: productId, name, price } of [cut, cut, colour]) {
    store.add(orders, { number: '', verifyCode: String(91000000 + store.count(orders)), shopId, type: 4, total: price, lines: [{ productId, name, choices: [], price, quantity: 1 }] })
  }
  expect((await ask('ai-business/full-report', {})).ai.diagnosis.product).toContain('预订最多的是剪发')
  expect((await ask('action-plan/weekly-report', {})).ai.highlights).toContain('剪发预订最多')
})

test('an employee’s list counts what their shops have on the shelf, not what they deleted', async () => {
  const { store } = backend
  const read = async () => (await ask('employee/my-businesses', undefined, 'employee')).list.find(({ food_count }: { food_count: number }) => food_count)
  const { id, food_count } = await read()
  store.change(products, store.first(products, { shopId: id, type: 4, deletedAt: null })!.id, { deletedAt: daysAgo(0) })
  expect(await read()).toMatchObject({ id, food_count: food_count - 1 })
})

test('"进件" counts the applications for the shops of the list, which calls those with a number "已进件"', async () => {
  const { list } = await ask('partner-api/business/list?page_size=50', undefined, 'partner')
  const asked = list.filter(({ onboarding_status }: { onboarding_status: string }) => onboarding_status).length
  expect((await ask('partner-api/dashboard', undefined, 'partner')).onboarding_count).toBe(asked)
  const { list: tended } = await ask('employee/my-businesses?page_size=50', undefined, 'employee')
  expect((await ask('employee/profile', undefined, 'employee')).total_onboarding).toBe(tended.filter(({ onboarding_status }: { onboarding_status: string }) => onboarding_status).length)
})
