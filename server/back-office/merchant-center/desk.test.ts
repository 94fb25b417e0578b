import { afterAll, beforeAll, expect, test } from 'vitest'
import { yuanText } from '../../../src/shared/format'
import { adviceOf } from '../../assistants/advice'
import { factsOf } from '../../assistants/advice/facts'
import { findingsIn } from '../../assistants/advice/findings'
import { advices } from '../../assistants/advice/tables'
import { aiUses } from '../../billing/ai-usage/tables'
import { faultsOfLedger } from '../../billing/money/adds-up'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import { runCommand } from '../../core/commands'
import { dayOf } from '../../core/town-time'
import { cards } from '../../loyalty/cards/tables'
import { joinShop } from '../../loyalty/members/membership'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { healthOf } from '../../sales/health'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Data = Record<string, never>
interface Reply { status: number; msg: string; data: Data & { list: Data[] } }

async function ask(path: string, body?: object, id = 1): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<Reply>
}
const dashboard = async () => (await ask('quorvex-business/dashboard')).data.dashboard as Record<string, number> & { health_score: { score: number } }

test('the desk, the pages behind it and the report tell the same', async () => {
  runCommand(backend, ['pay', 'anjiacha', '20'])
  const desk = await dashboard()
  const { data: { stats } } = await ask('merchant-payment/records')
  const { data: { today } } = await ask('merchant-payment/stats')
  expect([desk.today_income, desk.total_income].map(yuanText)).toEqual([today['total_amount'], stats['totalAmount']])
  expect(desk.total_booking).toBe((await ask('booking/list')).data.total)
  const { ai, metrics } = (await ask('ai-business/full-report', {})).data as unknown as { ai: { score: number }; metrics: Record<string, number> }
  expect([ai.score, metrics.totalMembers, metrics.productTotal]).toEqual([desk.health_score.score, desk.total_members, desk.total_products])
})

test('a shop without any record gets advice that says so, and no score; once the reason is gone there is other advice, for the same use of the AI', () => {
  const { store } = backend
  const { id } = store.add(shops, { name: '新店', type: 1, categoryId: 4 })
  expect([adviceOf(store, id).title, healthOf(store, id).score]).toEqual(['店里还没有在售的商品', 0])
  store.add(products, { shopId: id, name: '第一款', type: 1, price: 100 })
  expect([adviceOf(store, id).title, store.count(aiUses, { shopId: id })]).toEqual(['先发展第一批会员', 1])
  joinShop(store, id, 1)
  // Who is paid at the counter isn't judged by the takings in the app.
  expect(Object.keys(healthOf(store, id).dimensions)).toEqual(['member_activity', 'new_customer', 'reputation', 'ai_usage'])
  // Nobody blames the first product on its first day.
  expect([adviceOf(store, id, true).title, store.count(aiUses, { shopId: id })]).toEqual(['经营平稳，保持节奏', 2])
})

test('the reason for one piece of advice doesn’t stand under the others', async () => {
  // Advice whose reason is gone would be renewed.
  const [{ action }] = findingsIn(factsOf(backend.store, 15))
  const advise = async (...actions: string[]) => {
    adviceOf(backend.store, 15)
    backend.store.change(advices, { shopId: 15, day: dayOf() }, { actions, suggestion: '给没来的人发一条消息' })
    return (await ask('ai-business/daily-advice', {}, 2)).data.suggestion
  }
  expect([await advise(action), await advise(action, action)]).toEqual(['给没来的人发一条消息', ''])
})

test('what the settings say, the mall shows; a shop without district codes is placed by its position', async () => {
  const { data: profile } = await ask('merchant-dashboard/profile')
  const before = backend.store.find(shops, 1)!
  const changed = { ...profile, name: '安家茶二店', business_hours: '08:00-12:00-20:00', latitude: 30.51, longitude: 114.34, district_code: '', city_code: '' }
  expect(await ask('merchant-dashboard/update-profile', changed)).toMatchObject({ status: 1 })
  expect(backend.store.find(shops, 1)).toEqual({
    ...before, name: '安家茶二店', hours: '08:00-12:00-20:00', latitude: 30.51, longitude: 114.34, districtCode: expect.stringMatching(/^4201/) as string,
    contactName: '阿岚', contactPhone: '13800000002',
  })
  for (const [wrong, msg] of [[{ name: '' }, '请输入店铺名称'], [{ phone: '12' }, '请输入正确的客服电话'], [{ latitude: 130 }, '位置有误，请重新选择']] as const) {
    expect(await ask('merchant-dashboard/update-profile', { ...changed, ...wrong })).toMatchObject({ status: 0, msg })
  }
  // An address may tell no more than the city.
  backend.store.change(shops, 1, { districtCode: '421200' })
  expect((await ask('merchant-dashboard/profile')).data.district_name).toBe('咸宁市')
})

test('whatever a merchant empties in the shop’s form is empty afterwards; what an older form doesn’t know stays', async () => {
  const { data: profile } = await ask('merchant-dashboard/profile')
  const full = {
    ...profile, logo: '/media/town/logo.svg', description: '手作奶茶', contact_name: '阿岚', contact_phone: '13800000002', phone: '0715-8001234',
    address: '桂香路1号', business_hours: '08:00-20:00', latitude: 29.85, longitude: 114.32,
  }
  const fields = {
    logo: 'logo', description: 'intro', contact_name: 'contactName', contact_phone: 'contactPhone', phone: 'phone',
    address: 'address', business_hours: 'hours', latitude: 'latitude', longitude: 'longitude',
  } as const
  for (const [field, column] of Object.entries(fields)) {
    await ask('merchant-dashboard/update-profile', full)
    expect(backend.store.find(shops, 1)![column]).toBeTruthy()
    await ask('merchant-dashboard/update-profile', { ...full, [field]: '' })
    expect({ [field]: backend.store.find(shops, 1)![column] || '' }).toEqual({ [field]: '' })
  }
  await ask('merchant-dashboard/update-profile', full)
  const before = backend.store.find(shops, 1)
  await ask('merchant-dashboard/update-profile', { name: before!.name })
  expect(backend.store.find(shops, 1)).toEqual(before)
})

test('an industry brings its features and the kind of shop', async () => {
  const features = async (code: string) => ((await ask('card/industry/set', { industry_code: code }, 2)).data.feature_config as object)
  expect(await features('massage')).toMatchObject({ member_card: 1, card_verify: 1, card_stats: 1, period_card: 0 })
  expect(backend.store.find(shops, 15)).toMatchObject({ industryCode: 'massage', type: 2 })
  // The settings change the kind of shop as well.
  const { data: profile } = await ask('merchant-dashboard/profile', undefined, 2)
  for (const [business_type, industryCode] of [[3, 'massage'], [4, 'restaurant'], [2, ''], [1, 'retail']] as const) {
    await ask('merchant-dashboard/update-profile', { ...profile, business_type }, 2)
    expect(backend.store.find(shops, 15)).toMatchObject({ type: business_type, industryCode })
  }
  // The board of cards would stand in place of its takings.
  expect(await features('restaurant')).toEqual({ member_card: 1, stored_value: 1, count_card: 1, period_card: 0, card_verify: 1, card_stats: 0, recharge_plan: 1, service_product: 1 })
  expect(Object.values(await features('retail')).some(Boolean)).toBe(false)
})

test('after a change of trade nothing new is sold that its desk can’t manage; sold cards stay good, and the former goods are found', async () => {
  const { store } = backend
  const offered = async () => (await ask('card/templates/public?business_id=25', undefined, 3)).data.list
  const card = store.first(cards, { shopId: 25, kind: 1 }, '-balance')!
  expect(await offered()).not.toEqual([])
  const { data: { feature_config } } = await ask('card/industry/set', { industry_code: 'retail' }, 3)
  expect(feature_config).toMatchObject({ member_card: 1, card_verify: 1, stored_value: 0, recharge_plan: 0 })
  expect([await offered(), (await ask('card/recharge-plans?business_id=25', undefined, 3)).data.list]).toEqual([[], []])
  expect(await ask('card-template/create', { name: '卡', card_type: 1, price: 1, face_value: 1 }, 3)).toMatchObject({ status: 0, msg: '当前业态不支持储值卡' })
  expect(await ask('card/verify', { card_no: card.number, amount: 0.01 }, 3)).toMatchObject({ status: 1 })

  const massages = store.all(products, { shopId: 25, onSale: true }).map(({ name }) => name)
  const shelf = (await ask('ai-product/list', { product_type: 'retail', pernum: 50 }, 3)).data.list
  expect(shelf.map(({ name }) => name)).toEqual(expect.arrayContaining(massages))
  // What a food shop's cards hold for are its dishes.
  expect((await ask('ai-product/booking-service-list', { page: 1, pageSize: 100 })).data.list).not.toEqual([])
})

test('an ad package is paid from its own account, and refused when that holds too little', async () => {
  const buy = (package_id: number) => ask('ad-account/purchase', { package_id })
  expect(await buy(3)).toMatchObject({ status: 1 })
  expect(await buy(2)).toMatchObject({ status: 0, msg: '广告账户余额不足' })
  expect(await buy(1)).toMatchObject({ status: 1 })
  expect((await ask('ad-account/account')).data).toMatchObject({ balance: '2.00', totalConsume: '498.00', ad: { status: 'active', package: { name: '全城旺铺包' } } })
  expect(faultsOfLedger(backend.store)).toEqual([])
})
