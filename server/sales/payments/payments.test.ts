import { sql } from 'drizzle-orm'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { followAll } from '../../billing/wechat-pay'
import { dayAfter, dayOf, MINUTE } from '../../core/town-time'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { ledgerEntries } from '../bookkeeping/tables'
import { footprints } from '../footprints/tables'
import { orders } from '../orders/tables'
import { visits } from '../purchases/tables'
import { bookPayment, openPayment } from './settle'
import { payments } from './tables'

const RESIDENT = 5
const SHOP = 1
let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; data: Record<string, unknown> & { list: Record<string, unknown>[]; to_pay: { id: string; due: number }[] } }

async function ask(path: string, body?: object, kind: 'member' | 'merchant' = 'member', id = kind === 'member' ? RESIDENT : 1): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<Reply>
}

const order = (fields: object, id = RESIDENT) => ask('payment/create-order', { business_id: String(SHOP), amount: 10000, ...fields }, 'member', id)
/** What the phone's payment sheet tells. */
const tell = ({ data }: Reply, result_code = 'SUCCESS') => ask('wechat-pay/notify', { paySign: data.paySign, result_code })
const balance = (memberId = RESIDENT) => balanceOf(backend.store, walletOf('member', memberId))

function hold(kind: 2 | 3 | 5, value: number, memberId = RESIDENT, shopId = kind === 5 ? undefined : SHOP): number {
  const { store } = backend
  giveCoupon(store, store.add(coupons, { title: 'test', kind, value, total: -1, minSpend: 0, shopId }), memberId)
  return store.first(claims, { memberId }, '-id')!.id
}

test('a payment takes coupon and balance only when the sheet says "paid", once, and stands in both books', async () => {
  const { store } = backend
  hold(5, 600)
  const coupon_id = hold(2, 85)
  const [before, books] = [balance(), await ask('merchant-payment/stats', undefined, 'merchant')]
  const opened = await order({ coupon_id, cash_deduct: 5.5 })
  expect(opened).toMatchObject({ status: 1, data: { final_amount: 7950 } })
  expect([balance(), store.find(claims, coupon_id)!.usedAt]).toEqual([before, undefined])

  expect(await tell(opened)).toMatchObject({ status: 1 })
  expect(await tell(opened)).toMatchObject({ status: 1 })
  expect(balance()).toBe(before - 550)
  expect(store.find(claims, coupon_id)!.usedAt).toBeDefined()
  expect(await ask(`payment/detail?order_id=${opened.data.order_id}`)).toMatchObject({ data: {
    status: 'success', amount: 10000, discount_amount: 1500, cash_deduct: 550, final_amount: 7950,
  } })

  const { data: { list: [newest], stats } } = await ask('merchant-payment/records?page=1', undefined, 'merchant')
  expect(newest).toMatchObject({ amount: '85.00', money: '85.00', about: '用券抵¥15', user_nickname: '桂花糕不加糖', channel_name: '微信支付，其中¥5.50由平台转账' })
  expect(await ask(`merchant-payment/record/${newest.id}`, undefined, 'merchant')).toMatchObject({ data: { channel_name: newest.channel_name } })
  const after = await ask('merchant-payment/stats', undefined, 'merchant')
  const sums = ({ data }: Reply) => ['today', 'week', 'month'].map(name => Number((data[name] as { total_amount: string }).total_amount))
  expect(sums(after).map((sum, index) => Math.round((sum - sums(books)[index]) * 100))).toEqual([8500, 8500, 8500])
  expect(stats).toMatchObject({ todayAmount: (after.data.today as { total_amount: string }).total_amount })
  expect(store.first(footprints, { memberId: RESIDENT, shopId: SHOP })).toMatchObject({ visits: 1, spent: 8500 })
})

test('a payment that stops in between leaves nothing behind', () => {
  const { store } = backend
  const claimId = hold(3, 300)
  const payment = openPayment(store, { shopId: SHOP, memberId: RESIDENT, amount: 5000, claimId, discount: 300 })
  const standing = () => [store.find(payments, payment.id)!.state, store.find(claims, claimId)!.usedAt, balanceOf(store, walletOf('shop', SHOP)), store.count(ledgerEntries), store.count(visits)]
  const before = standing()
  // What it does last, as on a full disk.
  store.db.run(sql`create trigger stops before insert on earnings begin select raise(abort, 'full'); end`)
  try {
    expect(() => bookPayment(store, payment)).toThrow('full')
  } finally {
    store.db.run(sql`drop trigger stops`)
  }
  expect(standing()).toEqual(before)
  expect(bookPayment(store, payment).state).toBe('success')
})

test('what the operator’s own coupon takes off, the operator makes up to the shop', async () => {
  const { store } = backend
  const wallet = () => balanceOf(store, walletOf('shop', SHOP))
  const before = wallet()
  const coupon = store.add(coupons, { title: '全城券', kind: 3, value: 800 })
  giveCoupon(store, coupon, RESIDENT)
  const opened = await order({ amount: 5000, coupon_id: store.first(claims, { couponId: coupon.id })!.id })
  expect(opened.data.final_amount).toBe(4200)
  await tell(opened)
  expect(wallet() - before).toBe(5000)
  expect((await ask('merchant-payment/records?page=1', undefined, 'merchant')).data.list[0]).toMatchObject({ amount: '50.00', about: '', channel_name: '微信支付，其中¥8.00由平台转账' })
  expect(faultsOfLedger(store)).toEqual([])
})

test('two payments that count on the same coupon or balance: the second is neither charged nor booked', async () => {
  const coupon_id = hold(3, 2000)
  const [first, second] = [await order({ coupon_id }), await order({ coupon_id })]
  await tell(first)
  expect(await tell(second)).toMatchObject({ status: 0, msg: '优惠券已使用，付的钱会原路退回' })
  expect(backend.store.find(payments, Number(second.data.order_id))!.state).toBe('fail')

  hold(5, 1000)
  const all = balance() / 100
  const [one, other] = [await order({ cash_deduct: all }), await order({ cash_deduct: all })]
  await tell(one)
  expect(await tell(other)).toMatchObject({ status: 0, msg: '零钱余额不足，付的钱会原路退回' })
  expect(balance()).toBe(0)
})

test('who paid after choosing a coupon doesn’t owe what they had begun without it; what they had begun for an order stays', async () => {
  const { data: { order_id } } = await ask('booking/submit', { business_id: SHOP, product_id: 101 })
  const [drink, begun, paid] = [await order({ amount: 1500, order_ids: [`${order_id}:1500`] }), await order({}), await order({ coupon_id: hold(3, 300) })]
  await tell(paid)
  vi.useFakeTimers({ now: Date.now() + 6 * MINUTE, toFake: ['Date'] })
  await followAll(backend)
  vi.useRealTimers()
  expect([drink, begun].map(({ data }) => backend.store.find(payments, Number(data.order_id))!.state)).toEqual(['pending', 'fail'])
  expect(await tell(drink)).toMatchObject({ status: 1 })
})

test('two phones pay no more than an order costs, whichever was first; a deposit, its rest and a tip go through', async () => {
  const book = async () => Number((await ask('booking/submit', { business_id: SHOP, product_id: 101 })).data.order_id)
  const asked = async (id: number) => (await ask('auth/location-from-business', { business_id: SHOP })).data.to_pay.filter(order => order.id.startsWith(`${id}:`))
  const goesBack = { status: 0, msg: '订单已付过或已取消，付的钱会原路退回' }
  /** Both sheets are open before either is paid, in this sequence or the other. The drink costs ¥15. */
  const pay = async (amounts: number[], turn = <Sheet>(sheets: Sheet[]) => sheets) => {
    const [{ id }] = await asked(await book())
    const sheets = []
    for (const amount of amounts) sheets.push(await order({ amount, order_ids: [id] }))
    const told = []
    for (const sheet of turn(sheets)) told.push(await tell(sheet))
    return told
  }
  for (const turn of [undefined, <Sheet>(sheets: Sheet[]) => sheets.toReversed()]) {
    for (const amounts of [[1500, 1500], [500, 1500], [1500, 500], [1700, 1700]]) expect(await pay(amounts, turn), amounts.join()).toMatchObject([{ status: 1 }, goesBack])
    for (const amounts of [[500, 1000], [500, 500], [2000]]) expect((await pay(amounts, turn)).map(({ status }) => status), amounts.join()).toEqual(amounts.map(() => 1))
  }

  // The page itself was open all the time.
  const id = await book()
  const [before] = await asked(id)
  await tell(await order({ amount: 500, order_ids: [before.id] }))
  expect(await order({ amount: 1500, order_ids: [before.id] })).toMatchObject({ status: 0, msg: '订单有变动，请重新选择付的是什么' })
  const [now] = await asked(id)
  expect(now.due).toBe(10)
  const rest = await order({ amount: 1000, order_ids: [now.id] })
  backend.store.change(orders, id, { state: 'cancelled' })
  expect(await tell(rest)).toMatchObject(goesBack)
})

test('where only the shop knows the sum, nothing that was open before a payment pays again; two at once are both paid', async () => {
  const shop = { business_id: 25 }
  const book = (booking_time: string) => ask('booking/submit', { ...shop, product_id: 2501, people: 2, booking_date: dayAfter(dayOf(), 1), booking_time })
  const asked = async () => (await ask('auth/location-from-business', shop)).data.to_pay.map(({ id }) => id)
  await book('15:00')
  const order_ids = await asked()
  const [deposit, whole] = [await order({ ...shop, amount: 5000, order_ids }), await order({ ...shop, amount: 19600, order_ids })]
  expect([await tell(deposit), await tell(whole), await order({ ...shop, amount: 19600, order_ids })].map(({ status }) => status)).toEqual([1, 0, 0])
  await book('16:00')
  await tell(await order({ ...shop, amount: 34200, order_ids: await asked() }))
  expect(await asked()).toEqual([])
})

test('a failed payment stays failed, nothing to pay is settled at once, and a deduction never exceeds the bill', async () => {
  const failed = await order({})
  await tell(failed, 'FAIL')
  expect(await tell(failed)).toMatchObject({ status: 0, msg: '该订单已处理，付的钱会原路退回' })

  hold(5, 900)
  expect(await order({ amount: 500, cash_deduct: 9 })).toMatchObject({ status: 1, data: { paid: true, final_amount: 0 } })
  expect((await ask('merchant-payment/records', undefined, 'merchant')).data.list[0]).toMatchObject({ amount: '5.00', channel_name: '平台转账' })
  expect(balance()).toBe(400)
  // What the coupon takes off is not due any more.
  expect(await order({ amount: 500, coupon_id: hold(3, 300), cash_deduct: 4 })).toMatchObject({ status: 1, data: { paid: true, final_amount: 0 } })
  expect(balance()).toBe(200)
})

test.each<[string, object]>([
  ['请输入正确金额', { amount: 0 }],
  ['请输入正确金额', { amount: 12.5 }],
  ['金额有误', { cash_deduct: -1 }],
  ['抵扣金额不能超过零钱余额', { cash_deduct: 4.01 }],
  ['优惠券不可用', { coupon_id: 1 }],
  ['商家不存在', { business_id: 999 }],
])('%s: no order is made', async (why, fields) => {
  expect(await order(fields)).toMatchObject({ status: 0, msg: why })
})

test('each sees their own payments alone', async () => {
  const { data: { list } } = await ask('payment/my-orders?status=success')
  expect(await ask(`payment/detail?order_id=${list[0].id}`, undefined, 'member', 6)).toMatchObject({ status: 0 })
  const { data: { list: [receipt] } } = await ask('merchant-payment/records', undefined, 'merchant')
  expect(await ask(`merchant-payment/record/${receipt.id}`, undefined, 'merchant')).toMatchObject({ status: 1, data: { user: { nickname: expect.any(String) } } })
  expect(await ask(`merchant-payment/record/${receipt.id}`, undefined, 'merchant', 2)).toMatchObject({ status: 0 })
})
