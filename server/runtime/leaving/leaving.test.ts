import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IdentityKind } from '../../../src/types/identity'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { balanceOf, moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { runCommand } from '../../core/commands'
import { dayAfter, dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { issueCard } from '../../loyalty/cards/holding'
import { cardTemplates } from '../../loyalty/cards/tables'
import { giveCoupon } from '../../promotion/coupons'
import { claims, coupons } from '../../promotion/coupons/tables'
import { redpacketWallet } from '../../promotion/redpackets/wallet'
import { orders } from '../../sales/orders/tables'
import { type RunningBackend, startBackend } from '../backend'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(async () => {
  expect(faultsOfLedger(backend.store)).toEqual([])
  await backend.close()
})

const person = (kind: IdentityKind, id: number) => async (path: string, body?: object) => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  return (await fetch(`${backend.url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: body && JSON.stringify(body) })).json()
}
const pay = ({ pay_params, paySign = pay_params?.paySign }: { pay_params?: { paySign: string }; paySign?: string }) => person('member', 1)('wechat-pay/notify', { paySign })
const town = (...words: string[]) => runCommand(backend, words)

const SHOP = 25
const SHOPS_MERCHANT = 3

test('a closed shop takes nothing new, while what people hold of it is used up and its money is free', async () => {
  const { store } = backend
  const shop = person('merchant', SHOPS_MERCHANT)
  const [resident, newcomer] = [person('member', 9), person('member', store.add(members, { nickname: '新来的' }).id)]
  const card = issueCard(store, store.find(cardTemplates, 9)!, { memberId: 9, paid: 0, method: 'gift' })
  const coupon = store.find(coupons, 12)!
  giveCoupon(store, coupon, 9)
  const { code } = store.first(claims, { couponId: 12, memberId: 9 })!
  const order = { business_id: SHOP, product_id: 2501, booking_date: dayAfter(dayOf(), 1), booking_time: '15:00', contact_phone: '13900000009' }
  const { data: booked } = await resident('service/order', order)
  moveMoney(store, { from: outside, to: redpacketWallet(SHOP), amount: 5000, reason: 'charge' })
  const hour = (hours: number) => `${dayAfter(dayOf(), hours)} 08:00:00`
  const { data: campaign } = await shop('merchant/redpacket/create', {
    title: '进店有礼', amount_mode: 'fixed', discount_value: 0.5, total_count: 10, activity_start: hour(-1), activity_end: hour(1),
  })

  const open = [
    await resident('card/purchase', { card_template_id: 9 }), await resident('payment/create-order', { business_id: SHOP, amount: 100 }),
    await shop('merchant/redpacket/charge', { amount: 10 }), await shop('ai-quota/purchase-app', { package_id: 1 }),
  ]

  expect(() => town('close', String(SHOP))).toThrow(/个未完成的订单.*张没用的券.*张会员卡.*¥/)
  expect(store.first(orders, { id: booked.order_id })!.state).toBe('booked')
  const free = balanceOf(store, redpacketWallet(SHOP))
  town('close', String(SHOP), 'yes')
  expect([balanceOf(store, walletOf('campaign', campaign.id)), balanceOf(store, redpacketWallet(SHOP)) - free]).toEqual([0, 500])

  expect((await person('partner', 1)(`partner-api/business/${SHOP}`)).data).toMatchObject({ is_closed: true })

  const closed = { status: 0, msg: '该商家已停业' }
  expect(await newcomer('service/order', order)).toMatchObject(closed)
  expect(await newcomer('payment/create-order', { business_id: SHOP, amount: 100 })).toMatchObject(closed)
  expect(await newcomer('merchant-member/join', { merchant_id: SHOP })).toMatchObject(closed)
  expect(await newcomer('coupon/receive', { coupon_id: 12 })).toMatchObject(closed)
  expect(await newcomer('card/purchase', { card_template_id: 9 })).toMatchObject({ status: 0 })
  expect(await resident('card/recharge', { card_id: card.id, amount: 10 })).toMatchObject({ status: 0 })
  for (const { data } of open) expect(await pay(data)).toMatchObject({ status: 0, msg: '该商家已停业，付的钱会原路退回' })
  for (const [path, body] of [['merchant/redpacket/create', {}], ['merchant/redpacket/charge', { amount: 10 }], ['ad-account/purchase', { package_id: 1 }]] as const) expect(await shop(path, body)).toMatchObject(closed)

  expect((await resident('card/my-cards')).data.list.map(({ id }: { id: number }) => id)).toContain(card.id)
  expect(await shop('card/verify', { card_no: card.number, amount: 10 })).toMatchObject({ status: 1 })
  expect(await shop('merchant-coupon/verify', { coupon_code: code })).toMatchObject({ status: 1 })
  expect(await shop('merchant/verify', { verify_code: booked.verify_code })).toMatchObject({ status: 1 })

  town('reopen', String(SHOP))
  expect(await newcomer('service/order', order)).toMatchObject({ status: 1 })
})

test('who was paying as their account was deleted gets the money back, and no card', async () => {
  const { id } = backend.store.add(members, { nickname: '要走的人', phone: '13900000009' })
  const they = person('member', id)
  const open = [await they('payment/create-order', { business_id: SHOP, amount: 100 }), await they('card/purchase', { card_template_id: 9 })]
  town('delete-account', String(id), 'yes')
  for (const { data } of open) expect(await pay(data)).toMatchObject({ status: 0, msg: '该账号已注销，付的钱会原路退回' })
})
