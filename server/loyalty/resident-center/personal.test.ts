import { afterAll, beforeAll, expect, test } from 'vitest'
import { yuanText } from '../../../src/shared/format'
import { runCommand } from '../../core/commands'
import { members } from '../../identity/accounts/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../../sales/orders/tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; data: Record<string, any> } // eslint-disable-line @typescript-eslint/no-explicit-any

async function ask(path: string, body?: object, { memberId = 1, method = body ? 'POST' : 'GET' } = {}): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: memberId }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method, headers, body: body && JSON.stringify(body) })
  return response.json() as Promise<Reply>
}

test('the counters agree with the pages behind them', async () => {
  const { data } = await ask('member/summary')
  expect(data.couponCount).toBe((await ask('coupon/my-list?status=1')).data.total)
  expect(data.member.money).toBe(yuanText((await ask('coupon/cash-balance')).data.balance))
  expect(data.cash_stats.total_received - data.cash_stats.total_used).toBeCloseTo(Number(data.member.money))
  const { wait_service, in_service, completed, cancelled } = data.order_stats
  const totals = await Promise.all([1, 2, 3, 4].map(async status => (await ask(`booking/list?user_id=1&status=${status}`)).data.total))
  expect([wait_service, in_service, completed, cancelled]).toEqual(totals)
  expect((await ask('booking/list')).data.total).toBe(totals.reduce((sum, total) => sum + total, 0))
  const { follow_count, like_count } = (await ask('member/interaction-stats')).data
  expect([follow_count, like_count]).toEqual([(await ask('member/follows')).data.list.length, (await ask('member/likes')).data.list.length])
  // Some of it was paid with member cards, some at the counter.
  const { total_spent, merchant_count } = (await ask('member/profile-data')).data.stats
  const been = (await ask('member/footprint-merchants?limit=100')).data.list as { total_amount: string }[]
  expect([Number(total_spent), merchant_count]).toEqual([expect.closeTo(been.reduce((sum, { total_amount }) => sum + Number(total_amount), 0)), been.length])
})

test('an order is shown to whom it belongs, with the code that the shop writes off', async () => {
  const order = backend.store.first(orders, { memberId: 1, state: 'booked' })!
  expect(await ask(`booking/${order.id}`)).toMatchObject({ data: { hexiao_code: order.verifyCode, status: 10 } })
  expect(await ask(`booking/${order.id}`, undefined, { memberId: 3 })).toMatchObject({ status: 0, msg: '订单不存在' })
  expect(await ask('booking/list?user_id=2')).toMatchObject({ status: 0 })
})

test('a number is bound by its own code, within a few tries', async () => {
  const { store } = backend
  const { id: memberId } = store.add(members, { nickname: '新来的' })
  const as = { memberId }
  const codeOf = (phone: string) => /验证码是 (\d{6})/.exec(runCommand(backend, ['sms', phone]))![1]
  expect(await ask('auth/send-bind-sms', { phone: '12000000000' }, as)).toMatchObject({ status: 0, msg: '请输入正确的手机号' })
  expect(await ask('auth/send-bind-sms', { phone: '13900009999' }, as)).toMatchObject({ status: 1 })
  expect(await ask('auth/send-bind-sms', { phone: '13900009999' }, as)).toMatchObject({ status: 0 })
  const code = codeOf('13900009999')
  expect(await ask('auth/bind-phone', { phone: '13900009998', code }, as)).toMatchObject({ status: 0 })
  const wrong = code === '000000' ? '000001' : '000000'
  for (let tries = 0; tries < 6; tries++) expect(await ask('auth/bind-phone', { phone: '13900009999', code: wrong }, as)).toMatchObject({ msg: '验证码错误' })
  expect(await ask('auth/bind-phone', { phone: '13900009999', code }, as)).toMatchObject({ status: 0, msg: expect.stringContaining('以后再试') })
  expect(store.find(members, memberId)!.phone).toBeUndefined()
})

test('a profile takes only pictures that the town keeps, and names of some length', async () => {
  const put = { method: 'PUT' }
  expect(await ask('member/profile', { avatar: 'https://elsewhere.example/me.png' }, put)).toMatchObject({ status: 0 })
  expect(await ask('member/profile', { nickname: '安'.repeat(21) }, put)).toMatchObject({ status: 0 })
  expect(await ask('member/profile', { nickname: ' 小安安 ' }, put)).toMatchObject({ status: 1 })
  expect(await ask('member/profile-data')).toMatchObject({ data: { member: { nickname: '小安安' }, stats: { total_visits: expect.any(Number) } } })
})
