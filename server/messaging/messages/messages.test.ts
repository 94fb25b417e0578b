import { afterEach, beforeEach, expect, test } from 'vitest'
import { runCommand } from '../../core/commands'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { conversations } from './tables'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

/** Somebody of the town, asking with their own login. */
const person = (kind: 'member' | 'merchant', id: number) => async (path: string, body?: object, method = body ? 'POST' : 'GET') => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id }) }
  const response = await fetch(`${backend.url}/api/${path}`, { method, headers, body: body && JSON.stringify(body) })
  return response.json()
}
const resident = person('member', 8)
const shop = person('merchant', 1)
const stranger = person('member', 4)
const otherShop = person('merchant', 2)

async function begin(business_id = 1): Promise<number> {
  return (await resident('member-cs/create', { business_id })).data.session_id
}

const rows = async (list: Promise<{ data: { list: Record<string, unknown>[] } }>, id: number) =>
  (await list).data.list.filter(row => row.id === id).map(({ last_message, unread_count }) => [last_message, unread_count])

test('a resident and a shop share one conversation, and each counts what the other wrote', async () => {
  expect(await rows(resident('member-cs/sessions'), await begin(20)), 'one in which nothing was said').toEqual([])
  const session_id = await begin()
  expect(await begin()).toBe(session_id)
  const { data: { count: before } } = await shop('merchant-cs/unread-count')

  for (const content of ['有位置吗', '三个人']) await resident('member-cs/send', { session_id, content })
  expect(await rows(resident('member-cs/sessions'), session_id)).toEqual([['三个人', 0]])
  expect(await rows(shop('merchant-cs/sessions'), session_id)).toEqual([['三个人', 2]])
  expect(await shop('merchant-cs/unread-count')).toMatchObject({ data: { count: before + 2 } })

  runCommand(backend, ['answer', 'anjiacha', '有，', '靠窗'])
  expect(await shop('merchant-cs/unread-count')).toMatchObject({ data: { count: before } })
  expect(await resident('member-notice/unread-count')).toMatchObject({ data: { count: 1, notice_count: 0, cs_count: 1 } })
  const { data } = await resident(`member-cs/sessions/${session_id}/messages`)
  expect(data.list.map((message: Record<string, unknown>) => [message.sender_type, message.content])).toEqual([[1, '有位置吗'], [1, '三个人'], [2, '有， 靠窗']])
  await resident(`member-cs/sessions/${session_id}/read`, {})
  expect(await resident('member-notice/unread-count')).toMatchObject({ data: { count: 0 } })
})

test('a conversation is deleted for one side only, and comes back with the next message', async () => {
  const session_id = await begin()
  await resident('member-cs/send', { session_id, content: '旧的' })
  expect(await shop(`merchant-cs/sessions/${session_id}`, undefined, 'DELETE')).toMatchObject({ status: 1 })
  expect(await rows(shop('merchant-cs/sessions'), session_id)).toEqual([])
  expect(await rows(resident('member-cs/sessions'), session_id)).toEqual([['旧的', 0]])

  await resident('member-cs/send', { session_id, content: '新的' })
  expect(await rows(shop('merchant-cs/sessions'), session_id)).toEqual([['新的', 1]])
  expect((await shop(`merchant-cs/sessions/${session_id}/messages`)).data.list).toHaveLength(1)
})

test('nobody reads, answers or deletes what isn’t theirs', async () => {
  const session_id = await begin()
  const refused = await Promise.all([
    stranger(`member-cs/sessions/${session_id}/messages`),
    stranger(`member-cs/sessions/${session_id}/read`, {}),
    stranger(`member-cs/sessions/${session_id}`, undefined, 'DELETE'),
    stranger('member-cs/send', { session_id, content: '我是他' }),
    otherShop(`merchant-cs/sessions/${session_id}/messages`),
    otherShop('merchant-cs/send', { session_id, content: '来我们家' }),
    resident('member-notice/1'),
    resident('member-notice/1', undefined, 'DELETE'),
    resident('member-notice/1/read', undefined, 'PUT'),
  ])
  expect(refused.map(({ status, msg }) => [status, msg])).toEqual([...Array(6).fill([0, '会话不存在']), ...Array(3).fill([0, '通知不存在'])])
})

test('a shop hands its own coupons to the member of the conversation: they are theirs at once, and only once', async () => {
  const session_id = await begin()
  const offer = (coupon_id: number, member_id: number) => shop('merchant-cs/send-coupon', { session_id, coupon_id, member_id })
  expect(await offer(3, 8)).toMatchObject({ status: 0, msg: '优惠券不存在' })
  expect(await offer(1, 4)).toMatchObject({ status: 0, msg: '会员与会话不符' })
  expect(await offer(1, 8)).toMatchObject({ status: 1 })
  const { data } = await resident(`member-cs/sessions/${session_id}/messages`)
  expect(data.list).toMatchObject([{ msg_type: 'text', content: '🎁 已为您发放优惠券「奶茶见面券」' }])
  expect(await resident('coupon/my-list?status=1')).toMatchObject({ data: { list: [{ coupon_id: 1 }] } })
  expect(await offer(1, 8)).toMatchObject({ status: 0, msg: expect.stringContaining('已领取过') })
})

test('a conversation that a shop has ended takes no more until the resident turns to it again', async () => {
  const ended = backend.store.first(conversations, { ended: true })!
  const member = person('member', ended.memberId)
  expect(await member('member-cs/send', { session_id: ended.id, content: '在吗' })).toMatchObject({ status: 0, msg: '会话已结束' })
  await member('member-cs/create', { business_id: ended.shopId })
  expect(await member('member-cs/send', { session_id: ended.id, content: '在吗' })).toMatchObject({ status: 1 })
})
