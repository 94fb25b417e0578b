import { createPublicKey, verify } from 'node:crypto'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { describeShop } from '../../catalog/shops/changes'
import { cards, cardTemplates } from '../../loyalty/cards/tables'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { payments } from '../../sales/payments/tables'
import { faultsOfLedger } from '../money/adds-up'
import { balanceOf, walletOf } from '../money/ledger'
import { WechatPayDouble } from './double'
import { followAll, purposes } from './following'
import { wechatOrders } from './tables'

const RESIDENT = 5
const SHOP = 1
const MINUTES = 60_000

let wechat: Awaited<ReturnType<typeof WechatPayDouble.open>>
let backend: RunningBackend
beforeAll(async () => {
  wechat = await WechatPayDouble.open()
  backend = await startBackend({ port: 0, secret: 'test', settings: { payAccounts: wechat.accounts } })
})
afterEach(() => { expect(faultsOfLedger(backend.store)).toEqual([]) })
afterAll(async () => {
  await backend.close()
  wechat.close()
})

interface Sheet { appId: string; timeStamp: string; nonceStr: string; package: string; paySign: string; order_id: number }
interface Reply { status: number; msg: string; data: Sheet & { pay_params: Sheet; paid: boolean; why?: string } }

async function ask(path: string, body: object, { kind = 'member', id = RESIDENT, intent = '' }: { kind?: 'member' | 'merchant'; id?: number; intent?: string } = {}): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }), 'Idempotency-Key': intent }
  return (await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers, body: JSON.stringify({ openid: 'o5', ...body }) })).json() as Promise<Reply>
}

const order = (fields: object = {}, intent = '') => ask('payment/create-order', { business_id: SHOP, amount: 5000, ...fields }, { intent })
const outcome = ({ data: { paySign } }: Reply) => ask('wechat-pay/outcome', { paySign })
const statesOf = (...orders: Reply[]) => orders.map(({ data }) => backend.store.find(payments, data.order_id)!.state)
const takings = () => balanceOf(backend.store, walletOf('shop', SHOP))
/** Moves the clock on, and does what the town does every minute. */
async function later(minutes: number) {
  vi.useFakeTimers({ now: Date.now() + minutes * MINUTES, toFake: ['Date'] })
  await followAll(backend)
  vi.useRealTimers()
}

test('a payment counts when WeChat Pay says so, once; nobody else’s word does', async () => {
  const before = takings()
  // The service refuses every text with an emoji in it.
  describeShop(backend.store, SHOP, { name: '安家茶🧋' })
  const opened = await order()
  const { appId, timeStamp, nonceStr, package: prepaid, paySign } = opened.data
  const signed = Buffer.from(`${appId}\n${timeStamp}\n${nonceStr}\n${prepaid}\n`)
  expect(verify('sha256', signed, createPublicKey(wechat.accounts.shops.key), Buffer.from(paySign, 'base64'))).toBe(true)

  expect(await ask('wechat-pay/notify', { paySign, result_code: 'SUCCESS' })).toMatchObject({ status: 0 })
  expect(await outcome(opened)).toMatchObject({ data: { paid: false } })
  const number = wechat.pay(opened.data)
  expect(wechat.orders.get(number)).toMatchObject({ sub_mchid: '1900000001', description: '安家茶 消费', amount: { total: 5000 }, payer: { sp_openid: 'o5' } })
  expect(await wechat.tell(number, { change: text => text.replace('支付成功', '支付成攻') })).toBe(401)
  expect(await wechat.tell(number, { total: 1 })).toBe(500)
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const told = wechat.tell(number)
  vi.useFakeTimers({ now: Date.now() + 6 * MINUTES, toFake: ['Date'] })
  expect(await told).toBe(401)
  vi.useRealTimers()
  expect(log.mock.calls).toEqual([[expect.stringContaining('时钟可能不准')]])
  log.mockRestore()
  expect(statesOf(opened)).toEqual(['pending'])

  expect([await wechat.tell(number), await wechat.tell(number)]).toEqual([204, 204])
  expect([statesOf(opened), takings() - before]).toEqual([['success'], 5000])
  expect(backend.store.find(payments, opened.data.order_id)!.transactionId).toMatch(/^4200/)
})

test('where the word was lost, the phone’s question finds out, or the next minute', async () => {
  const [first, second] = [await order(), await order()]
  wechat.pay(first.data)
  wechat.liesOnce = true
  expect(await outcome(first)).toMatchObject({ data: { paid: true } })
  wechat.pay(second.data)
  await followAll(backend)
  expect(statesOf(first, second)).toEqual(['success', 'success'])
})

test('a fault in what a payment brings leaves its order open, and the next minute mends it', async () => {
  const { paid, failed } = purposes.get('payment')!
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const opened = await order()
  wechat.pay(opened.data)
  purposes.set('payment', { failed, paid(...given) { paid(...given); throw new Error('a fault') } })
  await followAll(backend)
  expect(statesOf(opened)).toEqual(['pending'])
  purposes.set('payment', { paid, failed })
  log.mockRestore()
  await followAll(backend)
  expect(statesOf(opened)).toEqual(['success'])
})

test('while the service is away nothing is ordered; a phone that asks again has one order', async () => {
  const before = backend.store.count(payments)
  wechat.isAway = true
  expect(await order({}, 'lunch-for-two')).toMatchObject({ status: 0, msg: '微信支付暂时没有回应，请稍后再试' })
  wechat.isAway = false
  expect(backend.store.count(payments)).toBe(before)
  const [one, other] = await Promise.all([order({}, 'lunch-for-two'), order({}, 'lunch-for-two')])
  expect(one.data).toEqual(other.data)
  expect(backend.store.count(payments)).toBe(before + 1)
})

test('what was paid for nothing goes back with its reason: the coupon was gone, the card has ended', async () => {
  const { store } = backend
  giveCoupon(store, store.add(coupons, { title: 'test', kind: 3, value: 2000, total: -1, minSpend: 0, shopId: SHOP }), RESIDENT)
  const coupon_id = store.first(claims, { memberId: RESIDENT }, '-id')!.id
  const before = takings()
  const [first, second] = [await order({ coupon_id }), await order({ coupon_id })]
  expect(await wechat.tell(wechat.pay(first.data))).toBe(204)
  const tooLate = wechat.pay(second.data)
  expect(await wechat.tell(tooLate)).toBe(204)
  expect([statesOf(first, second), takings() - before]).toEqual([['success', 'fail'], 3000])

  const card = store.first(cards, { kind: 1, disabled: false }, '-id')!
  const { data: { pay_params } } = await ask('card/recharge', { card_id: card.id, amount: 30 }, { id: card.memberId })
  store.change(cards, card.id, { disabled: true })
  const ended = wechat.pay(pay_params)
  expect(await wechat.tell(ended)).toBe(204)

  wechat.isAway = true
  await followAll(backend)
  expect(wechat.refunds.size).toBe(0)
  wechat.isAway = false
  await followAll(backend)
  await followAll(backend)
  expect([tooLate, ended].map(number => wechat.refunds.get(number))).toMatchObject([
    { reason: '优惠券已使用', amount: { refund: 3000, total: 3000 } }, { reason: '此卡已停用', amount: { refund: 3000 } },
  ])
  expect(await outcome(second)).toMatchObject({ data: { paid: false, why: '优惠券已使用，付的钱会原路退回' } })
})

test('what was paid for an order that a restored backup doesn’t hold is told to the payer, and to the operator in one line', async () => {
  const opened = await order()
  const number = wechat.pay(opened.data)
  backend.store.remove(wechatOrders, { number })
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await wechat.tell(number)).toBe(204)
  expect(log.mock.calls).toEqual([[expect.stringMatching(`^.*付了 ¥50，.*${number}.*$`)]])
  log.mockRestore()
  const { paySign } = opened.data
  expect(await ask('wechat-pay/outcome', { paySign, result_code: 'SUCCESS' })).toMatchObject({ data: { paid: false, why: expect.stringContaining('这里没有记录') } })
  expect((await ask('wechat-pay/outcome', { paySign, result_code: 'FAIL' })).data).toEqual({ paid: false })
})

test('who has paid doesn’t owe what they had begun before; it is closed there first, and counts if it was paid too', async () => {
  const [forgotten, paidToo, paid, newer] = [await order({ amount: 38600 }), await order({ amount: 38600 }), await order({ amount: 36600 }), await order()]
  await wechat.tell(wechat.pay(paid.data))
  await later(1)
  expect(statesOf(forgotten, paidToo, newer)).toEqual(['pending', 'pending', 'pending'])
  wechat.pay(paidToo.data)
  await later(6)
  expect(statesOf(forgotten, paidToo, newer)).toEqual(['fail', 'success', 'pending'])
  expect(() => wechat.pay(forgotten.data)).toThrow('CLOSED')
  await later(31)
  expect(statesOf(newer)).toEqual(['fail'])
})

test('a card is paid to its shop, a red-packet wallet to the operator', async () => {
  const { store } = backend
  const template = store.find(cardTemplates, 9)!
  const { data: { pay_params: forCard } } = await ask('card/purchase', { card_template_id: template.id })
  const { data: { pay_params: forWallet } } = await ask('merchant/redpacket/charge', { amount: 51.02 }, { kind: 'merchant', id: 1 })
  const numbers = [forCard, forWallet].map(sheet => wechat.pay(sheet))
  expect(numbers.map(number => wechat.orders.get(number))).toMatchObject([
    { sub_mchid: String(1_900_000_000 + template.shopId) }, { payer: { openid: 'o5' }, account: wechat.accounts.operator },
  ])
  const before = balanceOf(store, walletOf('redpackets', SHOP))
  expect(await Promise.all(numbers.map(number => wechat.tell(number)))).toEqual([204, 204])
  expect(store.has(cards, { memberId: RESIDENT, templateId: template.id })).toBe(true)
  expect(balanceOf(store, walletOf('redpackets', SHOP)) - before).toBe(5000)
})
