import { afterEach, beforeEach, expect, test } from 'vitest'
import type { MemberId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { dayAfter, dayOf, endOf } from '../../core/town-time'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { coupons } from './tables'

const REDPACKET = 2
const COUPON = 3
const PACK = 7
const claimPaths = { '/api/coupon/cash-balance/claim': 'couponId', '/api/coupon/receive': 'coupon_id' }

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

async function ask(path: string, body?: object, memberId = 3) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: memberId }) }
  const response = await fetch(backend.url + path, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json()
}

const offeredTo = async (memberId: MemberId) => JSON.stringify(await Promise.all([
  '/api/recommend-engine/lucky-bag', '/api/recommend-engine/ad-suggestions?limit=99', '/api/plaza/list?limit=99',
  '/api/chat-suggestion/list?channel=fixed_guide', '/api/quorvex/announcements',
].map(path => ask(path, undefined, memberId))))

test('what somebody paid from their balance stands under the name that the shop has now', async () => {
  backend.store.change(shops, 1, { name: '桂月茶铺' })
  expect(await ask('/api/coupon/cash-balance/flow', undefined, 1)).toMatchObject({ data: { list: [{ remark: '在桂月茶铺消费' }, { remark: '新居民见面红包' }] } })
})

test.each(Object.entries(claimPaths))('%s files a claim by its kind, once, and offers it nowhere again', async (path, field) => {
  const stock = () => [REDPACKET, COUPON].map(id => backend.store.find(coupons, id)!.claimed)
  const [redpackets, claimed] = stock()
  for (const id of [REDPACKET, COUPON]) expect(await offeredTo(3)).toContain(`"coupon_id":${id},`)

  expect(await ask(path, { [field]: REDPACKET })).toMatchObject({ status: 1, code: 0, data: { amount: 2 } })
  expect(await ask(path, { [field]: COUPON })).toMatchObject({ status: 1, code: 0 })
  for (const id of [REDPACKET, COUPON]) expect(await ask(path, { [field]: id })).toMatchObject({ status: 0, message: expect.stringContaining('已领取') })

  expect(stock()).toEqual([redpackets + 1, claimed + 1])
  expect(await ask('/api/coupon/cash-balance')).toMatchObject({ data: { balance: 2 } })
  expect(await ask('/api/coupon/cash-balance/flow')).toMatchObject({ data: { total: 1, list: [{ flow_type: 'receive', amount: 2, balance_after: 2 }] } })
  expect(await ask('/api/coupon/my-list?status=1')).toMatchObject({ data: { total: 1, list: [{ coupon_id: COUPON, status: 'available' }] } })
  for (const id of [REDPACKET, COUPON]) {
    expect(await offeredTo(3)).not.toContain(`"coupon_id":${id},`)
    expect(await offeredTo(4)).toContain(`"coupon_id":${id},`)
  }
})

test('a wallet begins with what can be used, and with what ends first', async () => {
  await ask('/api/coupon/receive', { coupon_id: COUPON }, 1)
  const { data: { list } } = await ask('/api/coupon/my-list', undefined, 1)
  const [usable, spent] = [list.slice(0, 2), list.slice(2)].map((some: { status: string }[]) => some.map(({ status }) => status))
  expect(usable).toEqual(['available', 'available'])
  expect(spent).not.toContain('available')
  expect(list[0].valid_end < list[1].valid_end).toBe(true)
})

test('a pack comes whole or not at all; what has ended, sold out or never was is refused with its reason', async () => {
  const claim = (couponId: number) => ask('/api/coupon/receive', { coupon_id: couponId })
  const pack = backend.store.find(coupons, PACK)!
  const leave = (number: number) => backend.store.change(coupons, PACK, { total: backend.store.find(coupons, PACK)!.claimed + number })
  leave(pack.batchSize)
  expect(await claim(PACK)).toMatchObject({ status: 1 })
  expect(await ask('/api/coupon/my-list')).toMatchObject({ data: { total: pack.batchSize } })
  leave(pack.batchSize - 1)
  expect(await ask('/api/coupon/receive', { coupon_id: PACK }, 4)).toMatchObject({ status: 0, msg: '来晚了，已被领完' })
  expect(await claim(21)).toMatchObject({ status: 0, msg: '活动已结束' })
  expect(await claim(999)).toMatchObject({ status: 0, msg: '优惠不存在' })
})

test('an offer names the day on which it would end if it were claimed now, which counts whole, and what it holds for', async () => {
  const { store } = backend
  const { id } = store.add(coupons, { shopId: 1, title: '第二杯', kind: 3, value: 300, validDays: 7, scopeKind: 2, scope: [{ type: 'food', id: 101 }] })
  const inAWeek = endOf(dayAfter(dayOf(), 7))
  for (const path of ['/api/plaza/list?limit=99', '/api/recommend-engine/list?pageSize=99']) {
    const { data } = await ask(path)
    expect((data.list ?? data).find((offer: { id: number }) => offer.id === id).valid_end, path).toBe(inAWeek)
  }
  expect((await ask(`/api/recommend-engine/explain?coupon_id=${id}`)).data).toMatchObject({ expire_at: inAWeek, use_scope: '限金桂珍珠奶茶' })
})
