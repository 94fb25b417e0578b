import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { forResidents } from '../../../src/legal/editions'
import { shops } from '../../catalog/shops/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { claims, coupons } from '../coupons/tables'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

interface Offer { id: number; couponId: number; is_got: boolean; distance: number; offer_type: string; offer_id: number; status: string; title: string }
async function ask(path: string, body?: object, id = 1, more: Record<string, string> = {}) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id }), ...more }
  const response = await fetch(backend.url + path, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<{ status: number; msg: string; data: { list: Offer[]; count: number; total: number } }>
}

test.each(['recommend', 'nearby', 'hot'])('whoever claims while they leaf through the offers (%s) meets each of them once', async type => {
  const leaf = (page: number) => ask(`/api/recommend-engine/list?type=${type}&page=${page}&pageSize=5`)
  const { total } = (await leaf(1)).data
  const met: number[] = []
  for (let page = 1; met.length < total; page++) {
    const { list } = (await leaf(page)).data
    met.push(...list.map(({ id }) => id))
    expect(await ask('/api/coupon/receive', { coupon_id: list[0].id })).toMatchObject({ status: 1 })
  }
  expect(new Set(met).size).toBe(total)
  expect((await leaf(1)).data.list[0]).toMatchObject({ id: met[0], is_got: true })
})

test('a red packet that is offered where somebody is can be claimed there', async () => {
  const farAway = 8
  const offered = async (place = '') => (await ask(`/api/recommend-engine/lucky-bag?${place}`, undefined, farAway)).data.list.some(({ id }) => id === 2)
  expect(await offered()).toBe(false)
  expect(await offered('lat=29.8476&lng=114.3199')).toBe(true)
  expect(await ask('/api/coupon/cash-balance/claim', { couponId: 2 }, farAway)).toMatchObject({ status: 1 })
})

test('the first screen tells nobody what is new in another city', async () => {
  const told = async (place: string) => {
    const [news, lines] = await Promise.all([ask(`/api/quorvex/announcements?${place}`), ask(`/api/chat-suggestion/list?channel=fixed_guide&${place}`)])
    // What is told to all has no number.
    return [news, lines].map(({ data }) => (data as unknown as Offer[]).filter(({ id }) => id).length)
  }
  expect(await told('lat=29.8476&lng=114.3199')).toEqual([3, 4])
  expect(await told('lat=30.5&lng=114.36')).toEqual([1, 2])
})

test('a new user agreement is announced until its day', async () => {
  onTestFinished(() => { vi.useRealTimers() })
  const firstOn = async (day: number) => {
    const [year, month, date] = forResidents.since.match(/\d+/g)!.map(Number)
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(year, month - 1, date + day, 12) })
    return (await ask('/api/quorvex/announcements')).data as unknown as Offer[]
  }
  expect((await firstOn(-1))[0].title).toContain(forResidents.since)
  expect((await firstOn(0))[0].title).not.toContain(forResidents.since)
})

test('a daily offer stays the same all day, and its coupon lies with the others once it was seen', async () => {
  const today = async () => (await ask('/api/member/exclusive-today')).data.list
  const offers = await today()
  const coupon = offers.find(({ offer_type }) => offer_type === 'coupon')!
  expect(offers.map(({ status }) => status)).toEqual(offers.map(() => 'pending'))
  expect((await ask('/api/member/exclusive-count')).data.count).toBe(offers.length)

  expect(await ask(`/api/member/exclusive-view/${coupon.id}`, {}, 3)).toMatchObject({ status: 0 })
  for (const { id } of [coupon, coupon, offers.at(-1)!]) await ask(`/api/member/exclusive-view/${id}`, {})
  expect(backend.store.count(claims, { memberId: 1, couponId: coupon.offer_id, extra: false })).toBe(1)
  expect((await today()).map(({ id, status }) => [id, status])).toEqual(offers.map(offer =>
    [offer.id, offer === coupon ? 'claimed' : offer === offers.at(-1) ? 'viewed' : 'pending']))

  // What the shops stop is offered no more; who has it keeps it, as it was.
  const stopped = { id: offers.flatMap(({ offer_type, offer_id }) => offer_type === 'coupon' ? [offer_id] : []) }
  backend.store.change(coupons, stopped, { active: false, title: '改过的券' })
  const left = offers.filter(offer => offer === coupon || offer.offer_type === 'product').map(({ id }) => id)
  expect((await today()).map(({ id }) => id)).toEqual(left)
  expect((await today()).find(({ id }) => id === coupon.id)!.title).toBe(coupon.title)
  expect((await ask('/api/member/exclusive-count')).data.count).toBe(left.length)
  backend.store.change(coupons, stopped, { active: true })
})

test('what somebody likes counts for nothing once they have switched recommendations off', async () => {
  const { store } = backend
  store.change(coupons, { kind: 5 }, { plaza: false })
  store.change(shops, {}, { latitude: null, longitude: null })
  const offered = async (personalized: string) => {
    const [square, today] = await Promise.all(['recommend-engine/list', 'member/exclusive-today'].map(path => ask(`/api/${path}`, undefined, 1, { personalized })))
    return [JSON.stringify(square).includes('category_match'), JSON.stringify(today).includes('您喜欢')]
  }
  for (const [personalized, expected] of [['', true], ['no', false], ['', true]] as const) expect(await offered(personalized)).toEqual([expected, expected])
})

test('the square explains what it offers to all, and no gift of a shop', async () => {
  expect((await ask('/api/recommend-engine/explain?coupon_id=3')).data).toMatchObject({ id: 3, discount_amount: 20, min_consume: 100 })
  backend.store.change(coupons, 3, { plaza: false })
  expect(await ask('/api/recommend-engine/explain?coupon_id=3')).toMatchObject({ status: 0 })
})
