import { afterEach, beforeEach, expect, test } from 'vitest'
import { dayOf } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { membersOf } from '../../loyalty/members/membership'
import { shopMembers } from '../../loyalty/members/tables'
import { claims, coupons } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { notices, sendings } from './tables'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

const person = (kind: 'member' | 'merchant', id: number) => async (path: string, body?: object) => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: body && JSON.stringify(body) })
  return response.json()
}
const send = (fields: object = {}) => person('merchant', 1)('merchant-notice/send', { title: '上新', content: '桂花小丸子', send_scope: 'all', ...fields })
const monthLater = (months: number) => `1990-${String((Number(dayOf().slice(5, 7)) - 1 + months) % 12 + 1).padStart(2, '0')}-15`

test('a notice reaches all members, or the chosen ones who still belong to the shop', async () => {
  const all = membersOf(backend.store, 1)
  expect(await send()).toMatchObject({ status: 1, data: { count: all.length } })
  expect((await person('member', all[0].memberId)('member-notice/list')).data.list[0]).toMatchObject({ title: '上新', is_read: 0 })
  expect(await send({ send_scope: 'members', scope_value: [all[1].memberId, 999] })).toMatchObject({ data: { count: 1 } })
  backend.store.change(shopMembers, all[1].id, { leftAt: new Date().toISOString() })
  expect(await send({ send_scope: 'members', scope_value: [all[1].memberId] })).toMatchObject({ status: 0, msg: '所选会员已不在本店' })
})

test('three a day and twenty a month, and the word says which', async () => {
  for (let n = 0; n < 3; n++) expect((await send()).status).toBe(1)
  expect(await send()).toMatchObject({ status: 0, msg: expect.stringContaining('每日上限') })
  backend.store.remove(sendings, { shopId: 1 })
  const monthStart = new Date(`${dayOf().slice(0, 7)}-01T00:00`).toISOString()
  for (let n = 0; n < 20; n++) backend.store.add(sendings, { shopId: 1, at: monthStart })
  expect(await send()).toMatchObject({ status: 0, msg: expect.stringMatching(/每月上限|每日上限/) })
})

test('one coupon a month for each member, two around their birthday; when all have had theirs it is refused', async () => {
  const [one, two, three] = membersOf(backend.store, 1)
  for (const [reader, birthday] of [[one, monthLater(0)], [two, monthLater(1)], [three, monthLater(2)]] as const) backend.store.change(shopMembers, reader.id, { birthday })
  const scope_value = [one, two, three].map(({ memberId }) => memberId)
  const offer = () => send({ send_scope: 'members', scope_value, coupon_id: 1 })
  const reach = async () => (await person('merchant', 1)(`merchant-notice/reach?send_scope=members&scope_value=${scope_value}&coupon_id=1`)).data
  expect([(await offer()).data.count, await reach(), (await offer()).data.count]).toEqual([3, { chosen: 3, count: 2, coupons: 2 }, 2])
  expect(await offer()).toMatchObject({ status: 0, msg: expect.stringContaining('本月都已收到过') })
})

test('who has a coupon reads of it no more; of one that is nearly gone it is told how many are left', async () => {
  const { store } = backend
  const all = membersOf(store, 1)
  const without = all.filter(({ memberId }) => !store.has(claims, { couponId: 1, memberId }))
  expect(without.length).toBeLessThan(all.length)
  store.change(coupons, 1, { total: store.find(coupons, 1)!.claimed + 1 })
  expect((await person('merchant', 1)('merchant-notice/reach?send_scope=all&coupon_id=1')).data).toEqual({ chosen: all.length, count: without.length, coupons: 1 })
})

test('a coupon that was changed or taken back since is told of as its reader holds it, or can’t have it any more', async () => {
  const [holder, late] = membersOf(backend.store, 1).filter(({ memberId }) => !backend.store.has(claims, { couponId: 1, memberId }))
  await send({ send_scope: 'members', scope_value: [holder.memberId, late.memberId], coupon_id: 1 })
  const read = async ({ memberId }: typeof holder) => (await person('member', memberId)('member-notice/list')).data.list[0]
  expect((await read(late)).coupon_rests).toBeUndefined()
  await person('member', holder.memberId)('coupon/receive', { coupon_id: 1 })
  backend.store.change(coupons, 1, { value: 900, active: false })
  expect(await read(holder)).toMatchObject({ coupon_received: 1, extra_data: { discount_value: 5 } })
  expect(await read(late)).toMatchObject({ coupon_received: 0, coupon_rests: '已下架' })
})

test('a notice to two thousand members goes out in one go', async () => {
  for (let n = 0; n < 2000; n++) backend.store.add(shopMembers, { shopId: 1, memberId: backend.store.add(members, { nickname: `会员${n}` }).id })
  expect((await send({ coupon_id: 1 })).data.count).toBeGreaterThan(2000)
})

test('the shop sees what became of a notice, also after its reader deleted it; nobody else’s', async () => {
  await send({ coupon_id: 102 })
  const { id, memberId } = backend.store.first(notices, { shopId: 1 }, '-id')!
  await person('member', memberId)('coupon/receive', { coupon_id: 102 })
  backend.store.change(notices, id, { deleted: true, read: true })
  expect(await person('merchant', 1)(`merchant-notice/sent/${id}`)).toMatchObject({ data: { member_id: memberId, coupon_received: 1, is_read: 1, send_source: 'merchant' } })
  expect(await person('merchant', 2)(`merchant-notice/sent/${id}`)).toMatchObject({ status: 0 })
})
