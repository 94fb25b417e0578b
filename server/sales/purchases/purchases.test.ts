/** Whatever somebody gets at a shop, and however they pay for it, everybody reads the same of it. */
import { sql } from 'drizzle-orm'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { MemberId } from '../../../src/types/numbers'
import { makeRules, runCruise } from '../../assistants/autopilot/rules'
import { aiLetters, cruises } from '../../assistants/autopilot/tables'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import { daysAgo } from '../../core/sample/dates'
import { dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { issueCard, useCard } from '../../loyalty/cards/holding'
import { cardMoves, cardTemplates } from '../../loyalty/cards/tables'
import { stageOf } from '../../loyalty/customers/standing'
import { joinShop, membership } from '../../loyalty/members/membership'
import { shopMembers } from '../../loyalty/members/tables'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { migrations } from '../../runtime/folders'
import { shopFigures } from '../figures'
import { footprints } from '../footprints/tables'
import { finishOrder } from '../orders/finish'
import { orderStatus } from '../orders/status'
import { type Order, orders } from '../orders/tables'
import { bookPayment, openPayment, settlePayment } from '../payments/settle'
import { payments } from '../payments/tables'
import { faultsOfPurchases } from './adds-up'
import { naming, recalculation, visits } from './tables'

const SHOP = 25
const MASSAGE = 2501
let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => {
  expect(faultsOfPurchases(backend.store)).toEqual([])
  return backend.close()
})

async function ask(path: string, body?: object, kind: 'merchant' | 'member' = 'merchant', id = 3) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<{ status: number; data: any }> // eslint-disable-line @typescript-eslint/no-explicit-any
}

const newcomer = () => backend.store.add(members, { nickname: '新来的' }).id
const pay = (memberId: MemberId, yuan: number, ...named: Order[]) => { settlePayment(backend, openPayment(backend.store, { shopId: SHOP, memberId, amount: yuan * 100 }, named)) }
function book(memberId: MemberId, yuan: number) {
  const verifyCode = String(10000000 + backend.store.count(orders))
  const lines = [{ productId: MASSAGE, name: '推拿', choices: [], price: yuan * 100, quantity: 1 }]
  backend.store.add(orders, { shopId: SHOP, memberId, type: 2, total: yuan * 100, lines, number: verifyCode, verifyCode })
  return () => ask('merchant/verify', { verify_code: verifyCode })
}

test('each payment names its own order, and what wasn’t paid in the app says so', async () => {
  const person = newcomer()
  pay(person, 200)
  const cut = book(person, 60)
  await cut()
  const shown = async () => (await ask(`merchant-dashboard/member/${person}`)).data
  expect(await shown()).toMatchObject({ totalAmount: 260, totalOrders: 2, recentOrders: [{ amount: 60, paymentMethod: '到店付款' }] })
  pay(person, 60, backend.store.first(orders, { memberId: person })!)
  expect(await shown()).toMatchObject({ totalAmount: 260, totalOrders: 2, recentOrders: [{ amount: 60, paymentMethod: 'wechat' }] })

  const { data: { list: [second, first] } } = await ask('merchant-payment/records')
  const told = await Promise.all([first, second].map(({ id }) => ask(`merchant-payment/record/${id}`)))
  expect(told.map(({ data }) => data.verify?.order_no)).toEqual([undefined, backend.store.first(orders, { memberId: person })!.number])
  const { data: history } = await ask('card/member-history', { id: person, st: 'all' })
  expect(history).toMatchObject([{ title: '推拿', amount: '60.00' }, { title: '到店消费', amount: '200.00' }])
})

test('who joins brings what they have bought before, and is no lost member on their first day', () => {
  const { store } = backend
  const person = newcomer()
  const longAgo = daysAgo(200)
  bookPayment(store, openPayment(store, { shopId: SHOP, memberId: person, amount: 3000 }), longAgo)
  expect(joinShop(store, SHOP, person).joined).toMatchObject({ purchases: 1, spent: 3000, lastPurchaseAt: longAgo })
  expect(stageOf(membership(store, SHOP, person)!)).toBe('new')
})

test('who takes a coupon’s gift was there, and has bought nothing; who buys twice on a day was there once', async () => {
  const { store } = backend
  const person = newcomer()
  joinShop(store, SHOP, person, { joinedAt: daysAgo(200) })
  giveCoupon(store, store.add(coupons, { shopId: SHOP, title: '一杯茶', kind: 4, value: 0 }), person)
  await ask('merchant-coupon/verify', { coupon_code: store.first(claims, { memberId: person })!.code })
  const row = async () => (await ask('merchant-dashboard/members?pageSize=500')).data.list.find(({ id }: { id: number }) => id === person)
  expect(await row()).toMatchObject({ order_count: 0, visit_count: 1, status: 'active' })
  for (const amount of [1500, 1200]) bookPayment(store, openPayment(store, { shopId: SHOP, memberId: person, amount }))
  expect(await row()).toMatchObject({ order_count: 2, visit_count: 1 })
})

test('each use of a card is its share of what was paid for it, to the last fen; the takings had it with the sale', async () => {
  const { store } = backend
  const person = newcomer()
  joinShop(store, SHOP, person)
  const template = store.first(cardTemplates, { shopId: SHOP, kind: 2 })!
  const card = issueCard(store, { ...template, uses: 3 }, { memberId: person, paid: 1000, method: 'wechat' })
  const takings = () => shopFigures(store, SHOP, dayOf(), dayOf()).takings
  const before = takings()
  const spent: number[] = []
  for (let use = 0; use < 3; use++) {
    expect(await ask('card/verify', { card_no: card.number })).toMatchObject({ status: 1 })
    spent.push(membership(store, SHOP, person)!.spent)
  }
  expect(spent).toEqual([333, 666, 1000])
  expect(takings()).toBe(before)

  const { data: { consume_logs: [newest] } } = await ask(`merchant-member/member-detail?member_id=${person}`)
  expect(newest).toMatchObject({ amount: 3.34, order_type_name: `${template.name} 使用1次` })
  const { data: archive } = await ask(`member/profile-data?member_id=${person}`)
  expect(archive.consume_timeline[0]).toMatchObject({ amount: 3.34, items_summary: `${template.name} 使用1次` })
})

test('a sum that has drifted from the records is found, wherever it is kept', () => {
  const { store } = backend
  expect(faultsOfPurchases(store)).toEqual([])
  const { memberId, shopId } = store.first(shopMembers, sql`spent > 0`)!
  store.change(shopMembers, { memberId, shopId }, { spent: 1 })
  store.change(footprints, { memberId, shopId }, { visits: 0 })
  store.change(products, MASSAGE, { sales: 0 })
  store.change(shops, SHOP, { monthlySales: 0 })
  expect(faultsOfPurchases(store)).toHaveLength(4)
  expect(faultsOfPurchases(store)).toEqual([])
})

test('an order from before anybody noted when it was written off stays, whatever comes on the same day', () => {
  const { store } = backend
  const person = newcomer()
  const { id } = store.add(orders, { shopId: SHOP, memberId: person, type: 2, total: 9800, number: 'first', verifyCode: 'first', state: 'done' })
  for (const bring of Object.values(migrations)) bring(store)
  pay(person, 30, store.find(orders, id)!)
  joinShop(store, SHOP, person)
  expect(membership(store, SHOP, person)).toMatchObject({ purchases: 1, spent: 9800 })
})

test('a town whose payments named no order keeps what it knew, to the last fen; who had paid for what still waits isn’t asked again', () => {
  const { store } = backend
  const person = newcomer()
  for (const yuan of [198, 60]) book(person, yuan)
  const [done, waits] = store.all(orders, { memberId: person })
  const card = issueCard(store, store.first(cardTemplates, { shopId: SHOP, kind: 1 })!, { memberId: person, paid: 100000, method: 'wechat' })
  useCard(store, card, { amount: 3000 }, [done])
  pay(person, 100, done)
  finishOrder(store, done)
  pay(person, 60)
  pay(person, 40)
  const sums = () => store.all(footprints, { memberId: person }).map(({ spent, visits }) => [spent, visits])
  const bought = () => store.first(visits, { memberId: person })!.bought.map(purchase => ({ ...purchase, id: purchase.paidBy }))
  const before = [sums(), bought()]
  for (const table of [payments, cardMoves]) store.db.run(sql`update ${table} set "paidFor" = '[]'`)
  // Nor did they note what was due at the counter.
  store.db.run(sql`update ${visits} set bought = replace(bought, '"rest":', '"unknown":')`)
  for (const name of [naming, recalculation]) migrations[name](store)
  expect([sums(), bought()]).toEqual(before)
  expect([done, waits].map(({ id }) => orderStatus(store, store.find(orders, id)!).pay)).toMatchObject([{ paid: expect.stringMatching(/储值卡付过¥30，今天.*在App付过¥100$/) }, { shop: '共¥60' }])
})

test('an older town is recalculated without a notice going out for it', () => {
  const { store } = backend
  store.change(shopMembers, { shopId: SHOP }, { purchases: 0, spent: 0 })
  if (!store.change(cruises, { shopId: SHOP }, { enabled: true })) store.add(cruises, { shopId: SHOP, enabled: true })
  makeRules(store, SHOP)
  const letters = () => {
    runCruise(backend, SHOP)
    // Nobody rests from an earlier one.
    store.change(aiLetters, { shopId: SHOP }, { at: daysAgo(10) })
    return store.count(aiLetters, { shopId: SHOP, result: 'sent' })
  }
  const before = letters()
  migrations[recalculation](store)
  expect(store.first(shopMembers, { shopId: SHOP }, '-purchases')!.purchases).toBeGreaterThan(5)
  expect(letters()).toBe(before)
})
