/** A town that began without the sample: what isn't real there doesn't happen. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { addShop } from '../../catalog/shops/changes'
import { runCommand } from '../../core/commands'
import { members, merchants } from '../../identity/accounts/tables'
import { notices } from '../../messaging/notices/tables'
import { entryApplications, paymentApplications } from '../../onboarding/applications/tables'
import { commissionOn } from '../../onboarding/earnings/share'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { payments } from '../../sales/payments/tables'
import { WechatPayDouble } from './double'
import migrations from './migrations'
import { subMerchantOf } from './payee'
import { wechatOrders } from './tables'

const SHOP = 34
let town: RunningBackend
let wechat: Awaited<ReturnType<typeof WechatPayDouble.open>>
beforeAll(async () => {
  wechat = await WechatPayDouble.open()
  town = await startBackend({ port: 0, secret: 'test', sample: false })
  const { store } = town
  const { id: memberId } = store.add(members, { nickname: '居民' })
  addShop(store, SHOP, { name: '张姐牛肉面', type: 4, categoryId: 1 })
  store.add(merchants, { shopId: SHOP, username: 'noodles', phone: '1', name: '张姐', passwordHash: '', memberId })
  // As an earlier version had approved it, under an invented number.
  store.add(paymentApplications, { shopId: SHOP, memberId, storeName: '张姐牛肉面', documents: {}, standing: 'approved', subMerchantId: String(1_900_000_000 + SHOP) })
  migrations['real shops are paid under numbers of their own'](store)
})
afterAll(async () => {
  await town.close()
  wechat.close()
})

async function ask(kind: 'member' | 'merchant', path: string, body?: object) {
  const headers = { 'Content-Type': 'application/json', token: town.tokens.issue({ kind, id: 1 }) }
  return (await fetch(`${town.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify({ openid: 'o1', ...body }) } })).json() as Promise<{ status: number; msg: string; data: Record<string, unknown> }>
}
const order = () => ask('member', 'payment/create-order', { business_id: SHOP, amount: 8_888_800 })

test('without accounts at WeChat Pay nobody is paid, whatever a phone or the operator says', async () => {
  const { store } = town
  const refused = { status: 0, msg: '平台尚未开通微信支付' }
  expect(await order()).toMatchObject(refused)
  expect(await ask('merchant', 'merchant/redpacket/charge', { amount: 51.02 })).toMatchObject(refused)
  expect(await ask('merchant', 'ai-quota/purchase-app', { package_id: 1 })).toMatchObject(refused)
  expect(await ask('merchant', 'merchant-onboarding/qrcode')).toMatchObject(refused)
  expect(await ask('member', `business/${SHOP}`)).toMatchObject({ data: { payment_obstacle: refused.msg } })

  // One that an earlier version had opened.
  const { id: referenceId } = store.add(payments, { number: 'P1', shopId: SHOP, memberId: 1, amount: 8_888_800 })
  store.add(wechatOrders, { paySign: 'known', purpose: 'payment', referenceId, amount: 8_888_800, state: 'failed', until: '' })
  expect(await ask('member', 'wechat-pay/notify', { paySign: 'known', result_code: 'SUCCESS' })).toMatchObject({ status: 0 })
  for (const pretended of [['pay', 'noodles', '20'], ['notice', 'noodles', '周六', '休息'], ['answer', 'noodles', '有']]) expect(() => runCommand(town, pretended)).toThrow('只有示例城市')
  expect(() => runCommand(town, ['approve', 'noodles', '1600000034'])).toThrow('还没有开通微信支付')
  expect([store.count(payments, { state: 'success' }), commissionOn(store, 10000)]).toEqual([0, 0])
  expect(await ask('merchant', 'quorvex-business/ext/platforms')).toMatchObject({ data: [] })
})

test('a shop is paid from the day on which it has its number there, and hears so then', async () => {
  const { store, settings } = town
  settings.payAccounts = wechat.accounts
  expect(await order()).toMatchObject({ msg: '该商家尚未开通收款' })
  expect(() => runCommand(town, ['approve', 'noodles'])).toThrow('请在最后写上它在微信支付的商户号')
  expect(store.count(notices)).toBe(0)

  runCommand(town, ['approve', 'noodles', '1600000034'])
  expect(store.all(notices)).toMatchObject([{ title: '收款已开通' }])
  const { data } = await order()
  expect(await wechat.tell(wechat.pay(data as { package: string }))).toBe(204)
  expect([...wechat.orders.values()]).toMatchObject([{ sub_mchid: '1600000034', description: '张姐牛肉面 消费' }])
  const { data: { qrcode_url } } = await ask('merchant', 'merchant-onboarding/qrcode')
  const link = decodeURIComponent(String(qrcode_url)).split('text=')[1]
  expect((await fetch(link, { redirect: 'manual' })).headers.get('Location')).toBe(`/#/pages/payment/pay?business_id=${SHOP}`)
})

test('a number that another shop has, or that replaces the shop’s own, is asked about, and the answer tells whose money goes where', () => {
  const { store } = town
  addShop(store, 35, { name: '李记粥铺', type: 4, categoryId: 1 })
  store.add(paymentApplications, { shopId: 35, storeName: '李记粥铺', documents: {} })
  const approve = (...words: string[]) => runCommand(town, ['approve', '35', ...words])
  expect(() => approve('1600000034')).toThrow(/是 34 张姐牛肉面 的商户号.*\n.*加上 yes/)
  expect(subMerchantOf(store, 35)).toBeUndefined()
  expect(approve('1600000034', 'yes')).toContain('1600000034')
  const opening = { shopId: 36, name: '王记包子', type: 4 as const, categoryId: 1, contactPhone: '13900000036', username: 'baozi', documents: {} }
  store.add(entryApplications, opening)
  expect(runCommand(town, ['approve', '36', '1600000036'])).toMatch(/baozi.*\n.*1600000036 没有记下/)
  expect(() => approve('1600000035')).toThrow(/35 李记粥铺 的钱现在进 1600000034.*\n.*加上 yes/)
  expect(approve('1600000035', 'yes')).toContain('顾客付的钱进商户号 1600000035，不再进 1600000034。')
})
