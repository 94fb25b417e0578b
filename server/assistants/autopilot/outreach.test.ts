import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { useAi } from '../../billing/ai-usage'
import { quotaOf } from '../../billing/ai-usage/quota'
import { shops } from '../../catalog/shops/tables'
import { comingDays, daysUntil } from '../../core/calendar'
import { dayAfter, dayOf, MINUTE } from '../../core/town-time'
import { merchants } from '../../identity/accounts/tables'
import { benefitsOf } from '../../loyalty/members/benefits'
import { joinShop } from '../../loyalty/members/membership'
import { type ShopMember, shopMembers } from '../../loyalty/members/tables'
import { notices, sendings } from '../../messaging/notices/tables'
import { giveCoupon } from '../../promotion/coupons'
import { openCouponsOf } from '../../promotion/coupons/record'
import { coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { letTimePass } from '../../runtime/passing-time'
import { bookPayment, openPayment } from '../../sales/payments/settle'
import { payments } from '../../sales/payments/tables'
import migrations from './migrations'
import { dueFor, kinds, makeRules, runCruise, runCruises } from './rules'
import { aiLetters, cruiseRules, cruises } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; data: any } // eslint-disable-line @typescript-eslint/no-explicit-any

async function ask(path: string, body?: object, merchant = 2): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: merchant }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<Reply>
}

test('festivals of both calendars, and birthdays over the turn of the year', () => {
  const days = comingDays('2026-12-23')
  expect(days.map(({ day, name }) => `${day} ${name}`)).toEqual(expect.arrayContaining(['2026-12-25 圣诞节', '2027-01-01 元旦', '2027-02-06 春节', '2027-02-20 元宵节']))
  expect([daysUntil('1990-12-23', '2026-12-23'), daysUntil('1990-01-02', '2026-12-23'), daysUntil(undefined)]).toEqual([0, 10, Infinity])
})

test('a birthday in January gets one notice, however early it goes out', () => {
  const occasionOn = (day: string) => {
    vi.setSystemTime(`${day}T12:00`)
    return kinds.birthday.occasion({ birthday: '1990-01-03' } as ShopMember, { days_before_birthday: 10 as never })
  }
  try {
    expect(['2026-12-20', '2026-12-28', '2027-01-02', '2027-01-04'].map(occasionOn)).toEqual([undefined, 'birthday 2027', 'birthday 2027', undefined])
  } finally {
    vi.useRealTimers()
  }
})

test('a plan reaches its members once, and its report counts who opened it; it is none of the cruise’s', async () => {
  const { store } = backend
  const shopId = 15
  const { data: { ai, suggestedPlans: [{ type: plan_type, target_count }] } } = await ask('action-plan/weekly-report', {})
  expect(ai.warnings).not.toContain(null)
  const { data: { plan } } = await ask('action-plan/generate-plan', { plan_type })
  const { data: { id: plan_id } } = await ask('action-plan/save-plan', plan)
  expect(await ask('action-plan/execute-plan', { plan_id })).toMatchObject({ status: 0, msg: '请先确认方案' })
  expect(await ask('action-plan/confirm-plan', { plan_id }, 1)).toMatchObject({ status: 0 })
  await ask('action-plan/confirm-plan', { plan_id })
  await ask('action-plan/execute-plan', { plan_id })
  expect(await ask('action-plan/execute-plan', { plan_id })).toMatchObject({ status: 0, msg: '方案已经执行过了' })
  const [first] = store.all(notices, { shopId, byAi: true }, { order: '-id' })
  store.change(notices, first.id, { read: true })
  const { data } = await ask(`action-plan/plan-report?plan_id=${plan_id}`)
  expect(data).toMatchObject({ plan: { status: 'completed', executed_count: target_count }, stats: { opened: 1 } })
  expect(data.logs).toHaveLength(target_count)
  expect((await ask('subscription/cruise/today-stats?days=30')).data.overview).toMatchObject({ total_executions: 0, coupons_issued: 0 })
})

test('a plan brings the coupon that it was written about; without one, its notice may hold quotation marks', async () => {
  const { store } = backend
  const shop = store.find(shops, 15)!
  const [{ id: first }] = openCouponsOf(store, shop.id)
  const carryOut = async (changes: object = {}) => {
    const { data: { plan } } = await ask('action-plan/generate-plan', { plan_type: 'promo' })
    const { data: { id: plan_id } } = await ask('action-plan/save-plan', { ...plan, ...changes })
    store.change(coupons, first, { title: '改了名字的券' })
    await ask('action-plan/confirm-plan', { plan_id })
    store.remove(sendings, { shopId: shop.id })
    const { status, msg } = await ask('action-plan/execute-plan', { plan_id })
    return status ? store.first(aiLetters, { planId: plan_id })?.couponId : msg
  }
  expect(await carryOut()).toBe(first)
  expect(await carryOut({ coupon_id: undefined, content: '这张“改了名字的券”请收下。' })).toBe(first)
  expect(await carryOut({ coupon_id: undefined, content: '这张“没有的券”请收下。' })).toBe('方案里的优惠券已经结束，请重新生成方案')

  store.change(shops, shop.id, { name: '“老地方”茶馆' })
  const open = openCouponsOf(store, shop.id).map(({ id }) => id)
  store.change(coupons, { id: open }, { active: false })
  expect(await carryOut()).toBeUndefined()
  store.change(coupons, { id: open }, { active: true })
  store.change(shops, shop.id, { name: shop.name })
})

test('a rule writes once for one occasion, never when its coupon has ended, and takes only values that fit', async () => {
  const { store } = backend
  await ask('subscription/cruise/config', { enabled: true, plaza_coupon_enabled: true })
  const { data: { rules } } = await ask('auto-rule/my-rules')
  const repurchase = rules.find(({ rule_type }: { rule_type: string }) => rule_type === 'repurchase')
  for (const wrong of [
    { trigger_config: { min_visits: '' } },
    { trigger_config: { min_visits: '1.5' } },
    { action_config: { coupon_amount: '5.005' } },
    { action_config: { action_type: 'give_coupon' } },
  ]) {
    expect(await ask('auto-rule/my-update', { rule_id: repurchase.id, ...wrong })).toMatchObject({ status: 0 })
  }
  const letters = () => store.count(aiLetters, { shopId: 15 })
  const after = letters()
  runCruise(backend, 15)
  expect(letters()).toBe(after)

  expect(await ask('auto-rule/my-update', { rule_id: repurchase.id, trigger_config: { min_visits: '1' }, action_config: repurchase.action_config })).toMatchObject({ status: 1 })
  expect(store.find(cruiseRules, repurchase.id)?.trigger).toEqual({ min_visits: 1 })
  store.remove(aiLetters, { shopId: 15 })
  runCruise(backend, 15)
  const { couponId } = store.find(cruiseRules, repurchase.id)!
  expect(couponId).toBeDefined()
  store.change(coupons, couponId!, { active: false })
  store.remove(aiLetters, { shopId: 15 })
  runCruise(backend, 15)
  expect(store.count(aiLetters, { ruleId: repurchase.id })).toBe(0)
})

test('whoever was thanked for coming often isn’t thanked again when the rule asks for more', () => {
  const { store } = backend
  const rule = store.first(cruiseRules, { shopId: 15, kind: 'repurchase' })!
  const dueAfter = (min_visits: number) => dueFor(store, { ...rule, trigger: { min_visits } })
  store.remove(aiLetters, { ruleId: rule.id })
  const due = dueAfter(1)
  store.addAll(aiLetters, { shopId: 15, ruleId: rule.id, result: 'sent' }, due.map(({ member: { memberId }, occasion }) => ({ memberId, occasion })))
  expect([due.length > 0, dueAfter(2)]).toEqual([true, []])
  // Before, it thanked for each number.
  store.remove(aiLetters, { ruleId: rule.id })
  for (const occasion of ['visit 1', 'visit 2']) store.addAll(aiLetters, { shopId: 15, ruleId: rule.id, result: 'sent', occasion }, due.map(({ member: { memberId } }) => ({ memberId })))
  migrations['a rule with another number thanks nobody twice'](store)
  expect(dueAfter(3)).toEqual([])
})

test('notices of an older town that spoke of food to everybody fit every trade; what a merchant wrote themselves stays', () => {
  const { store } = backend
  makeRules(store, 31)
  const letterOf = (kind: 'new_customer' | 'lost_warning') => store.first(cruiseRules, { shopId: 31, kind })!
  store.change(cruiseRules, letterOf('new_customer').id, { action: { title: '你好', content: '谢谢您成为本店会员。有想吃的、想问的，直接在这里告诉我们。' } })
  store.change(cruiseRules, letterOf('lost_warning').id, { action: { title: '想请您再来坐坐', content: '师傅还是那位师傅。' } })
  migrations['letters that fit every trade'](store)
  expect(letterOf('new_customer').action).toEqual({ title: '你好', content: kinds.new_customer.action.content })
  expect(letterOf('lost_warning').action).toEqual({ title: kinds.lost_warning.action.title, content: '师傅还是那位师傅。' })
})

test('a shop that has used up its AI leaves its notices out and says why; what is wrong with one shop stops nobody else', async () => {
  const { store } = backend
  const [spent, broken, sound] = [1, 7, 25]
  while (quotaOf(store, spent, 'ai_marketing').remaining) useAi(store, spent, 'coupon')
  const comeOften = (shopId: number, memberId: number) => {
    joinShop(store, shopId, memberId, { joinedAt: new Date(Date.now() - 30 * 86400_000).toISOString() })
    for (let visit = 0; visit < 5; visit++) bookPayment(store, openPayment(store, { shopId, memberId, amount: 1000 }))
  }
  comeOften(spent, 2)
  for (const path of ['subscription/cruise/logs', 'subscription/cruise/today-stats']) expect(await ask(path, undefined, 1)).toMatchObject({ status: 1 })
  const { id: ruleId } = store.first(cruiseRules, { shopId: spent, kind: 'repurchase' })!
  expect(store.first(aiLetters, { ruleId, memberId: 2 })).toMatchObject({ result: 'spent' })

  for (const shopId of [broken, sound]) {
    if (!store.change(cruises, { shopId }, { enabled: true })) store.add(cruises, { shopId, enabled: true })
    makeRules(store, shopId)
  }
  store.change(cruiseRules, { shopId: broken, kind: 'repurchase' }, { kind: 'unheard of' as never })
  store.remove(aiLetters, { shopId: sound })
  comeOften(sound, 2)
  runCruises(backend)
  expect(store.count(aiLetters, { shopId: sound, memberId: 2 })).toBeGreaterThan(0)
})

test('the cruise runs every morning, whether or not its merchant looks', () => {
  const { store } = backend
  const [shopId, memberId] = [25, 7]
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const tomorrow = dayAfter(dayOf(), 1)
  vi.setSystemTime(`${tomorrow}T06:00`)
  const stop = letTimePass(backend)
  store.remove(aiLetters, { shopId })
  store.remove(shopMembers, { shopId, memberId })
  joinShop(store, shopId, memberId)
  const written = () => {
    vi.advanceTimersByTime(MINUTE)
    return store.count(aiLetters, { shopId, memberId })
  }
  expect(written()).toBe(0)
  vi.setSystemTime(`${tomorrow}T08:59`)
  expect(written()).toBe(1)
  stop()
})

test('who joins in the week before their birthday gets the promised coupon, whatever else was written to them, and each year another', async () => {
  const { store } = backend
  const [shopId, memberId] = [25, 9]
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  store.remove(aiLetters, { shopId })
  store.remove(shopMembers, { shopId, memberId })
  joinShop(store, shopId, memberId, { birthday: `1990${dayAfter(dayOf(), 5).slice(4)}` })
  const morning = (days: number) => {
    vi.setSystemTime(`${dayAfter(dayOf(), days)}T09:00`)
    runCruise(backend, shopId)
    return store.all(aiLetters, { shopId, memberId, result: 'sent' }).map(({ occasion }) => occasion.split(' ')[0])
  }
  expect(morning(1)).toEqual(['joined'])
  // As many coupons as a month may bring.
  for (let letter = 0; letter < 2; letter++) store.add(notices, { shopId, memberId, title: '', text: '', couponId: 12 })
  expect(morning(1)).toEqual(['joined', 'birthday'])

  const offer = () => store.find(coupons, store.first(cruiseRules, { shopId, kind: 'birthday' })!.couponId)!
  const first = offer()
  giveCoupon(store, first, memberId)
  expect(benefitsOf(store, shopId).find(({ kind }) => kind === 'birthday')?.description).toContain('生日前送10元券（满30元可用）')
  morning(365)
  expect(offer()).toMatchObject({ title: first.title, value: 1000, minSpend: 3000, validDays: 15 })
  expect(offer().id).not.toBe(first.id)
})

test('a shop can take its offers off the coupon square', async () => {
  const shown = async () => JSON.stringify(await fetch(`${backend.url}/coupon/recommend?page=1&pageSize=100`).then(reply => reply.json()))
  const [offer] = openCouponsOf(backend.store, 15)
  expect(await shown()).toContain(offer.title)
  await ask('subscription/cruise/config', { enabled: false, plaza_coupon_enabled: false })
  expect(await shown()).not.toContain(offer.title)
})

test.each(['revenue', 'members', 'coupon', 'repurchase', 'ai-marketing'])('the share of the app in %s is explained', async type => {
  expect(await ask(`command-center/metric-analysis?type=${type}`, undefined, 1)).toMatchObject({ status: 1, data: { aiSummary: expect.any(String), aiContribution: {} } })
})

test('a figure that there isn’t is refused', async () => {
  expect(await ask('command-center/metric-analysis?type=constructor')).toMatchObject({ status: 0, msg: '没有这项指标' })
})

test('the cockpit speaks of the same business as the other pages', async () => {
  const [summary, effect, stats, warnings, calendar, history] = await Promise.all([
    'command-center/business-summary', 'command-center/ai-marketing-effect?days=30', 'subscription/cruise/today-stats?days=30',
    'command-center/forward-warnings', 'command-center/marketing-calendar', 'merchant-dashboard/advice-history?type=product',
  ].map(path => ask(path, undefined, 1)))
  for (const { percent } of summary.data.peerBenchmark) expect(percent).toBeGreaterThanOrEqual(0)
  expect(stats.data.overview).toMatchObject({ coupons_issued: effect.data.ai_issued, coupons_redeemed: effect.data.ai_redeemed, total_revenue: effect.data.ai_revenue })
  expect(warnings.data.warnings.length).toBeGreaterThan(0)
  expect(calendar.data.marketingEvents.length).toBeGreaterThan(2)
  for (const { type } of history.data.list) expect(type).toBe('product')
})

test('a shop without sales or members is ahead of nobody', async () => {
  const { store } = backend
  const idle = store.all(shops).find(({ id: shopId }) => !store.has(payments, { shopId }) && !store.has(shopMembers, { shopId }))!
  store.change(merchants, 2, { shopId: idle.id })
  const { data } = await ask('command-center/business-summary')
  expect(data.peerBenchmark.map(({ percent }: { percent: number }) => percent)).toEqual([0, 0, 0])
})
