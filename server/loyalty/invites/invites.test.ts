import { afterAll, beforeAll, expect, test } from 'vitest'
import { balanceOf, moveMoney, outside, walletOf } from '../../billing/money/ledger'
import { members } from '../../identity/accounts/tables'
import { welcomes } from '../../promotion/newcomers/tables'
import { redpacketWallet } from '../../promotion/redpackets/wallet'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { membership } from '../members/membership'
import { promotions } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

const member = (id: number) => async (path: string, body?: object) => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id }) }
  return (await fetch(`${backend.url}/api/${path}`, { method: body ? 'POST' : 'GET', headers, body: body && JSON.stringify(body) })).json()
}

test('a member has one inviter, never themselves, a stranger, or somebody whom they invited', async () => {
  const bind = (id: number, invite_code: string) => member(id)('invite/bind-referrer', { invite_code })
  expect(await bind(2, 'V000002')).toMatchObject({ status: 0, msg: '不能绑定自己的邀请码' })
  expect(await bind(2, 'V999999')).toMatchObject({ status: 0, msg: '邀请码无效' })
  expect(await bind(2, 'V000001')).toMatchObject({ status: 1 })
  expect(await bind(2, 'V000003')).toMatchObject({ status: 2 })
  expect(await bind(1, 'V000002')).toMatchObject({ status: 0, msg: '不能绑定自己邀请的会员' })
  expect(backend.store.find(members, 2)).toMatchObject({ inviterId: 1 })
})

test('whom one invited is counted and listed, and those whom they invited', async () => {
  await member(3)('invite/bind-referrer', { invite_code: 'V000002' })
  const { data: stats } = await member(1)('invite/stats')
  const list = async (level: number) => (await member(1)(`invite/sub-list?level=${level}&page_size=20`)).data
  expect((await list(1)).total).toBe(stats.level1_count)
  expect((await list(2)).list).toMatchObject([{ id: 3 }])
  expect(stats).toMatchObject({ level2_count: 1, total_count: stats.level1_count + 1, today_new: 2 })
  expect((await member(3)('invite/info')).data).toMatchObject({ invite_code: 'V000003', referrer: { nickname: expect.any(String) } })
})

test('staff bring a member once, with gifts that come once, from what the shop has put aside', async () => {
  const { store } = backend
  const wallet = redpacketWallet(1)
  store.change(welcomes, { shopId: 1 }, { balance: 200 })
  moveMoney(store, { from: outside, to: wallet, amount: 300, reason: 'charge' })
  moveMoney(store, { from: wallet, to: outside, amount: balanceOf(store, wallet) - 300, reason: 'withdraw' })
  const join = (id: number) => member(id)('invite/staff-bind', { code: 'BS_A1C0DE' })
  const before = balanceOf(store, walletOf('member', 7))
  const promised = async (id: number) => (await member(id)('invite/staff-check?code=BS_A1C0DE')).data.benefits.map(({ kind }: { kind: string }) => kind)
  expect(await promised(7)).toEqual(['redpacket', 'coupon', 'birthday'])

  expect((await join(7)).data).toEqual({ redpacket: { amount: 2 }, coupon: { name: '新会员见面礼' } })
  expect(membership(store, 1, 7)).toMatchObject({ staffId: 1 })
  await member(7)('merchant-member/unjoin', { business_id: 1 })
  expect(membership(store, 1, 7)).toBeUndefined()
  expect((await join(7)).data).toEqual({})
  expect(membership(store, 1, 7)).toBeDefined()
  expect(balanceOf(store, walletOf('member', 7)) - before).toBe(200)
  expect(store.all(promotions, { memberId: 7 })).toMatchObject([{ staffId: 1, isNew: true }])

  // Who belonged to the shop before is no newcomer.
  expect((await join(5)).data).toEqual({})

  // ¥1 is left in the wallet: the next one joins without.
  expect([await promised(7), await promised(8)]).toEqual([['birthday'], ['coupon', 'birthday']])
  expect((await join(8)).data).toEqual({ coupon: { name: '新会员见面礼' } })
  expect(await member(8)('invite/staff-bind', { code: 'BS_000000' })).toMatchObject({ code: 1, message: '推广码无效' })
})

test('a staff member’s link leads any browser to the app’s page', async () => {
  const { status, headers } = await fetch(`${backend.url}/staff/BS_A1C0DE`, { redirect: 'manual' })
  expect([status, headers.get('location')]).toEqual([302, '/#/pages/invite/staff-join?code=BS_A1C0DE'])
})
