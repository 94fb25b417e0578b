import { afterAll, beforeAll, expect, test } from 'vitest'
import { products } from '../../catalog/products/tables'
import { closeShop } from '../../catalog/shops/changes'
import { dayAfter, dayOf } from '../../core/town-time'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { welcomeMember, welcomeOffer } from '../newcomers'
import { claims, coupons } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

const person = (kind: 'member' | 'merchant', id: number) => async (path: string, method = 'GET', body?: object) => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method, headers, body: body && JSON.stringify(body) })
  return response.json()
}
const shop = person('merchant', 1)
const resident = person('member', 3)

const terms = { title: '试试看', discount_type: 1, discount_value: 5, min_amount: 30, total_count: 100, per_limit: 1, batch_size: 1, valid_type: 2, valid_days: 30, scope_type: 1, is_plaza: 1 }
const make = async (fields: object = {}): Promise<number> => (await shop('merchant-coupon', 'POST', { ...terms, ...fields })).data.id

test.each([
  ['a rate from the form', { discount_type: 2, discount_value: 8.5 }, { discount_value: 8.5 }],
  ['a rate from a ready template', { discount_type: 2, discount_value: 88 }, { discount_value: 8.8 }],
  ['a period', { valid_type: 1, valid_start: '2026-01-01', valid_end: '2030-05-06' }, { valid_start: '2026-01-01', valid_end: '2030-05-06' }],
  ['days, whatever dates come along', { valid_start: '2020-01-01', valid_end: '2020-01-02' }, { valid_type: 2, valid_days: 30 }],
  ['a scope that names a product twice', { scope_type: 2, scope_ids: [101, 102, 101].map(id => ({ type: 'food', id })) }, { scope_ids: '[{"type":"food","id":101},{"type":"food","id":102}]' }],
  ['a scope without entries', { scope_type: 2, scope_ids: null }, { scope_type: 2, scope_type_name: '全场通用', scope_ids: null }],
])('%s comes back as it was meant', async (_, sent, shown) => {
  expect(await shop(`merchant-coupon/${await make(sent)}`)).toMatchObject({ data: shown })
})

test.each([
  ['no value', { discount_value: 0 }, '请输入优惠金额'],
  ['a rate of more than the price', { discount_type: 2, discount_value: 100 }, '0到10折'],
  ['an end before the start', { valid_type: 1, valid_start: '2030-01-02', valid_end: '2030-01-01' }, '结束日期'],
  ['another shop’s product', { scope_type: 2, scope_ids: '[{"type":"retail","id":999999}]' }, '不属于本店'],
  ['a sum that reaches its threshold', { discount_value: 30, min_amount: 20 }, '门槛金额须高于优惠的30元'],
  ['a voucher over all that it asks for', { discount_type: 3, discount_value: 20, min_amount: 20 }, '门槛金额须高于优惠的20元'],
  ['fewer coupons than come at once', { total_count: 5, batch_size: 10 }, '发行总量'],
])('%s is refused', async (_, sent, why) => {
  expect(await shop('merchant-coupon', 'POST', { ...terms, ...sent })).toMatchObject({ status: 0, msg: expect.stringContaining(why) })
})

test('a coupon is on offer for its shop as long as anybody can claim it', async () => {
  const shown = async (id: number) => (await shop(`merchant-coupon/${id}`)).data.status_name
  const [open, over] = [await make(), await make({ valid_type: 1, valid_start: '2020-01-01', valid_end: '2020-01-02' })]
  const gone = await make({ total_count: 1 })
  await resident('coupon/receive', 'POST', { coupon_id: gone })
  expect(await Promise.all([open, over, gone].map(shown))).toEqual(['领取中', '已过期', '已领完'])
  closeShop(backend.store, 1, true)
  expect([await shown(open), (await shop('merchant-coupon')).data.stats.active_count]).toEqual(['已停业', 0])
  closeShop(backend.store, 1, false)
})

test('a fixed period lasts to the end of its last day', async () => {
  const today = dayOf()
  const id = await make({ valid_type: 1, valid_start: today, valid_end: today })
  expect(await resident('coupon/receive', 'POST', { coupon_id: id })).toMatchObject({ status: 1 })
  const over = await make({ valid_type: 1, valid_start: dayAfter(today, -2), valid_end: dayAfter(today, -1) })
  expect(await resident('coupon/receive', 'POST', { coupon_id: over })).toMatchObject({ status: 0 })
})

test('a limit counts claims, not the coupons that come with each', async () => {
  const id = await make({ per_limit: 2, batch_size: 10 })
  const claim = async () => (await resident('coupon/receive', 'POST', { coupon_id: id })).status
  expect([await claim(), await claim(), await claim()]).toEqual([1, 1, 0])
  expect(backend.store.count(claims, { couponId: id, memberId: 3 })).toBe(20)
})

test('only its shop changes a coupon; what was claimed can’t be deleted; a plaza coupon stays one', async () => {
  const id = await make({ is_plaza: 1 })
  expect(await person('merchant', 2)(`merchant-coupon/${id}`, 'DELETE')).toMatchObject({ status: 0, msg: '优惠券不存在' })
  expect(await shop(`merchant-coupon/${id}`, 'PUT', { ...terms, title: '新名字', is_plaza: 0 })).toMatchObject({ status: 1 })
  expect(backend.store.find(coupons, id)).toMatchObject({ title: '新名字', plaza: true })

  await resident('coupon/receive', 'POST', { coupon_id: id })
  expect(await shop(`merchant-coupon/${id}`, 'DELETE')).toMatchObject({ status: 0, msg: expect.stringContaining('已有用户领取') })

  const gift = await make({ discount_type: 4, discount_value: 0 })
  const { id: productId } = backend.store.first(products, { shopId: 1 })!
  backend.store.change(products, productId, { giftCouponId: gift })
  expect(await shop(`merchant-coupon/${gift}`, 'DELETE')).toMatchObject({ status: 1 })
  expect(backend.store.find(products, productId)?.giftCouponId).toBeUndefined()
})

test('all coupons come where no page is asked for, one page where it is', async () => {
  for (let n = 0; n < 30; n++) await make()
  const { data } = await shop('merchant-coupon?status=1&type=1')
  expect(data.list.length).toBe(data.total)
  expect((await shop('merchant-coupon?page=2&page_size=20')).data).toMatchObject({ page: 2, stats: { active_count: expect.any(Number) } })
})

test('new members get one claim, once; of a deleted coupon nothing, until their shop saves its terms again', async () => {
  const config = { enabled: 1, coupon_title: '新人八八折', coupon_value: 88, coupon_min_amount: 0, coupon_valid_days: 15, display_on_join: 1 }
  const coupon_template_id = await make({ discount_type: 2, discount_value: 88, title: '新人八八折' })
  const path = 'member-onboarding/coupon-config'
  expect(await shop(path, 'POST', { ...config, coupon_template_id })).toMatchObject({ status: 1 })
  await shop(`merchant-coupon/${coupon_template_id}`, 'DELETE')
  const { data: { config: stored } } = await shop(path)
  expect(stored).toMatchObject({ coupon_template_id: null, discount_type: 2, coupon_value: 8.8, fault: '“新人八八折”删掉了，新会员现在领不到券' })
  expect(welcomeOffer(backend.store, 1).newbie_coupons).toEqual([])
  expect(await shop(path, 'POST', stored)).toMatchObject({ status: 1 })
  expect(welcomeOffer(backend.store, 1).newbie_coupons[0]).toMatchObject({ discount_type: 2, discount_amount: 8.8, title: '新人八八折' })

  expect(welcomeMember(backend.store, 1, 5)).toMatchObject({ kind: 2, value: 88 })
  expect(welcomeMember(backend.store, 1, 5)).toBeUndefined()
  expect(welcomeOffer(backend.store, 1, 5).newbie_coupons).toEqual([])
  const listed = async () => (await shop('merchant-coupon')).data.list.filter(({ title }: { title: string }) => title.startsWith('新人'))
  expect(await listed()).toMatchObject([{ issued_count: 1 }])
  await shop(path, 'POST', { ...config, coupon_title: '新人专享优惠', coupon_value: 6, coupon_min_amount: 20 })
  expect(await listed()).toMatchObject([{ title: '新人专享优惠', issued_count: 1 }])
  expect(welcomeOffer(backend.store, 1).newbie_coupons[0]).toMatchObject({ discount_type: 3, discount_amount: 6 })

  const few = await make({ total_count: 1 })
  await shop(path, 'POST', { ...config, coupon_template_id: few })
  expect([welcomeMember(backend.store, 1, 6)?.id, welcomeMember(backend.store, 1, 7)]).toEqual([few, undefined])
  expect((await shop(path)).data.config).toMatchObject({ faulty_coupon_id: few, fault: expect.stringContaining('领完了') })
})
