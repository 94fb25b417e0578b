import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { PaymentNotice } from '../../../src/types/payment'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { products } from '../../catalog/products/tables'
import { dayAfter, dayOf } from '../../core/town-time'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { shopFigures } from '../../sales/figures'
import { joinShop, membership } from '../members/membership'
import { issueCard, useCard } from './holding'
import { cardMoves, cards, cardTemplates } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

const SHOP = 25
const [STORED, COUNTED] = [9, 8]

const person = (kind: 'member' | 'merchant', id: number) => async (path: string, body?: object, method = body ? 'POST' : 'GET') => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  return (await fetch(`${backend.url}/api/${path}`, { method, headers, body: body && JSON.stringify(body) })).json()
}
const shop = person('merchant', 3)
const hand = (templateId: number, memberId = 3) =>
  issueCard(backend.store, backend.store.find(cardTemplates, templateId)!, { memberId, paid: 0, method: 'gift' })
const day = (days: number) => new Date(Date.now() + days * 86400_000).toISOString()

test('the counter takes to the last fen and no further, and says what is left', async () => {
  const { number: card_no } = hand(STORED)
  expect((await shop('card/verify', { card_no, amount: 1149.99 })).data.card.balance).toBe(0.01)
  expect(await shop('card/verify', { card_no, amount: 0.02 })).toMatchObject({ status: 0, message: '余额不足' })
  expect((await shop('card/verify', { card_no, amount: 0.01 })).data.card.balance).toBe(0)
})

test('two counters at once take the last use once', async () => {
  let card = hand(COUNTED)
  while (card.usesLeft > 1) card = useCard(backend.store, card, {})
  const both = await Promise.all([1, 2].map(() => shop('card/verify', { card_no: card.number })))
  expect(both.map(({ status }) => status).sort()).toEqual([0, 1])
  expect(backend.store.count(cardMoves, { cardId: card.id, kind: 'use' })).toBe(card.uses)
})

test.each([
  ['ran out a minute ago', { expiresAt: day(-1 / 1440) }, { valid_status: 'expired', status: 1 }, { status: 3, status_name: '已过期' }, '卡已过期'],
  ['begins tomorrow', { startsAt: day(1) }, { valid_status: 'pending', status: 1 }, { status: 2, status_name: '未生效' }, '卡尚未生效'],
  ['was switched off', { disabled: true }, { valid_status: 'active', status: 2 }, { status: 4, status_name: '已停用' }, '此卡已停用'],
])('a card that %s is known as such at the desk and by its holder, and can’t be used', async (_, fields, desk, own, why) => {
  const { id, number: card_no } = hand(COUNTED)
  backend.store.change(cards, id, fields)
  expect((await shop(`card/info?card_no=${card_no}`)).data.card).toMatchObject(desk)
  expect((await person('member', 3)('card/my-cards')).data.list.find((card: { id: number }) => card.id === id)).toMatchObject(own)
  expect(await shop('card/verify', { card_no })).toMatchObject({ status: 0, message: why })
})

test('another shop’s desk learns nothing of a card, and another resident gets no code of it', async () => {
  const { number: card_no } = hand(COUNTED)
  expect(await person('merchant', 1)(`card/info?card_no=${card_no}`)).toMatchObject({ status: 0, message: '该卡不是本店的会员卡' })
  expect(await person('member', 4)(`card/qrcode?card_no=${card_no}`)).toMatchObject({ status: 0 })
})

test('who pays for a card gets it as they were shown it, though it was changed and taken off sale meanwhile', async () => {
  const { store } = backend
  const today = () => shopFigures(store, SHOP, dayOf(), dayOf()).takings
  const { data: { id } } = await shop('card-template/create', { name: '试用卡', card_type: 1, price: 80, face_value: 100, gift_value: 10 })
  const before = today()
  const { data: { pay_params } } = await person('member', 9)('card/purchase', { card_template_id: id })
  await shop(`card-template/update/${id}`, { name: '新试用卡', price: 90, face_value: 50 }, 'PUT')
  await shop(`card-template/toggle-status/${id}`, {}, 'PUT')
  expect(await person('member', 5)('card/purchase', { card_template_id: id })).toMatchObject({ status: 0, msg: '该会员卡已下架' })
  for (let heard = 0; heard < 2; heard++) await person('member', 9)('wechat-pay/notify', { paySign: pay_params.paySign, result_code: 'SUCCESS' })

  expect(store.all(cards, { templateId: id })).toMatchObject([{ memberId: 9, name: '试用卡', balance: 11000 }])
  expect(membership(store, SHOP, 9)).toBeDefined()
  expect(today() - before).toBe(8000)
  expect((await shop('card/logs/sold?date_filter=today')).data.list[0]).toMatchObject({ purchase_amount: 80, purchase_method_text: '微信支付' })
  expect(faultsOfLedger(store)).toEqual([])
})

test('a card for something that is off the shelf isn’t sold', async () => {
  const { store } = backend
  const card = store.all(cardTemplates, { shopId: SHOP, listed: true }).find(({ productId }) => productId)!
  const buy = () => person('member', 9)('card/purchase', { card_template_id: card.id })
  store.change(products, card.productId!, { onSale: false })
  expect(await buy()).toMatchObject({ status: 0, msg: '该会员卡已下架' })
  store.change(products, card.productId!, { onSale: true })
  expect(await buy()).toMatchObject({ status: 1 })
})

test('a card is filled with what was paid and the plan’s gift; one that ran out meanwhile takes no money', async () => {
  const { store } = backend
  const { id: card_id } = hand(STORED)
  const [plan] = (await person('member', 3)(`card/recharge-plans?business_id=${SHOP}`)).data.list
  const order = async (sum: object): Promise<string> => (await person('member', 3)('card/recharge', { card_id, ...sum })).data.pay_params.paySign
  const pay = (paySign: string) => person('member', 3)('wechat-pay/notify', { paySign, result_code: 'SUCCESS' })
  await pay(await order({ plan_id: plan.id }))
  await pay(await order({ amount: 0.5 }))
  expect(store.find(cards, card_id)!.balance).toBe(115000 + plan.total_amount * 100 + 50)
  expect((await shop('card/logs/recharge?date_filter=today')).data).toMatchObject({
    total: 2, list: [{ amount: 0.5, recharge_method_text: '微信支付' }, { amount: plan.total_amount }],
  })

  const takings = () => shopFigures(store, SHOP, dayOf(), dayOf()).takings
  const before = takings()
  const late = await order({ amount: 5 })
  store.change(cards, card_id, { expiresAt: day(-1 / 1440) })
  expect(await pay(late)).toMatchObject({ status: 0, msg: '卡已过期，付的钱会原路退回' })
  expect(takings()).toBe(before)
})

test('the shop’s phones hear of whatever is paid for a card, as often as it counts as takings', async () => {
  const told = vi.spyOn(backend.sockets, 'toShop')
  const takings = () => shopFigures(backend.store, SHOP, dayOf(), dayOf()).takings
  const before = takings()
  const buyer = person('member', 9)
  const pay = async (path: string, fields: object) => {
    const { data: { pay_params: { paySign } } } = await buyer(path, fields)
    for (let heard = 0; heard < 2; heard++) await buyer('wechat-pay/notify', { paySign, result_code: 'SUCCESS' })
  }
  await pay('card/purchase', { card_template_id: STORED })
  const { id: card_id } = backend.store.first(cards, { memberId: 9, templateId: STORED }, '-id')!
  await pay('card/recharge', { card_id, amount: 20 })
  expect(await shop('card/manual-recharge', { card_id, member_id: 9, amount: 30, payment_method: 'cash' })).toMatchObject({ status: 1 })
  const notices = told.mock.calls.filter(([id, type]) => id === SHOP && type === 'payment_received').map(([,, notice]) => notice as PaymentNotice)
  expect(notices).toEqual([
    { amount: 1000, channel: 'wechat', about: '办卡：推拿储值卡' }, { amount: 20, channel: 'wechat', about: '充值：推拿储值卡' }, { amount: 30, channel: 'cash', about: '充值：推拿储值卡' },
  ])
  expect(takings() - before).toBe(105000)
})

test('a card is given by hand to the shop’s own members, and stands in the ledger without money', async () => {
  const { store } = backend
  const issue = (fields: object) => shop('card/manual-issue', { card_template_id: COUNTED, ...fields })
  expect(await issue({ member_id: 7 })).toMatchObject({ status: 0, msg: '该会员不属于本店' })

  const silent = store.db.all<{ id: number }>('select id from members where phone is null limit 1' as never)[0].id
  joinShop(store, SHOP, silent)
  expect(await issue({ member_id: silent })).toMatchObject({ status: 0, msg: '请填写会员的手机号' })
  expect(await issue({ member_id: silent, phone: '13700000001' })).toMatchObject({ status: 1, data: { card: { member_phone: '13700000001' } } })
  expect((await shop('card/logs/sold')).data.list[0]).toMatchObject({ purchase_amount: 0, purchase_method_text: '手动开卡' })
})

test.each([
  ['a count card without its service', { card_type: 2, total_count: 5 }, '请选择服务项目'],
  ['a period card, which massages aren’t sold by', { card_type: 3, duration_type: 'month' }, '当前业态不支持期限卡'],
  ['a count card for another shop’s service', { card_type: 2, total_count: 5, service_product_id: 101 }, '请选择服务项目'],
  ['a stored-value card that is worth nothing', { card_type: 1, face_value: 0 }, '面值须大于0'],
])('%s is no card to sell', async (_, fields, msg) => {
  expect(await shop('card-template/create', { name: '卡', price: 1, ...fields })).toMatchObject({ status: 0, msg })
})

test('the list of cards has the same opinion of each as its filters', async () => {
  const list = async (query: string) => (await shop(`card/list?pageSize=100&${query}`)).data
  const all = await list('')
  const states = { active: '正常', expired: '已过期', disabled: '已停用' }
  for (const [status, text] of Object.entries(states)) {
    const found = await list(`status=${status}`)
    expect(found.total, status).toBe(all.list.filter((card: { status_text: string }) => card.status_text === text).length)
  }
  expect(all.summary.total_cards).toBe(all.total)
})

test('a month is thirty days, and the last one counts whole', () => {
  const template = backend.store.find(cardTemplates, 10)!
  const { expiresAt } = issueCard(backend.store, { ...template, period: { unit: 'month', count: 1 } }, { memberId: 3, paid: 0, method: 'gift' })
  expect(expiresAt).toBe(new Date(`${dayAfter(dayOf(), 30)}T23:59:59`).toISOString())
})
