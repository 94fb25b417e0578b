/*
 * Tests the assistant over HTTP against a backend started once for the whole file. `ask` reads the
 * streamed answer into its events, their joined text and the data of the last event, which the
 * tests then examine. The store is shared between tests, so a device whose questions are used up
 * stays so for later checks.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { members } from '../accounts/tables'
import { type RunningBackend, startBackend } from '../backend'

let backend: RunningBackend
// Port 0 lets the system pick a free port. No pace keeps the answers quick, and two guest
// questions make the third one the first to be refused.
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test', settings: { answerPace: 0, guestQuestions: 2 } }) })
afterAll(() => backend.close())

interface Event { type: string; data: { content?: string; message?: string; session_id?: string; model?: string; cards?: { type: string; name: string }[] } }

const post = (path: string, body: object, token = '') => fetch(backend.url + path, {
  method: 'POST', headers: { 'Content-Type': 'application/json', ...token && { Authorization: `Bearer ${token}` } }, body: JSON.stringify(body),
})

async function ask(body: object, token = '') {
  const text = await (await post('/api/ai-chat/chat/stream', body, token)).text()
  expect(text).toMatch(/\n$/)
  // "data: " is 6 characters long; what follows is the JSON of one event.
  const events = text.split('\n').filter(line => line.startsWith('data: ')).map(line => JSON.parse(line.slice(6)) as Event)
  // A Set keeps the order of first appearance, so `types` also proves in which order the kinds of
  // events arrive.
  return { events, types: [...new Set(events.map(({ type }) => type))], text: events.map(({ data }) => data.content ?? '').join(''), end: events.at(-1)!.data }
}

test('an answer is written piece by piece, and the next question goes on with it', async () => {
  const token = backend.tokens.issue({ kind: 'member', id: 1 })
  const first = await ask({ query: '哪里有火锅' }, token)
  expect(first.types).toEqual(['delta', 'card', 'suggestions', 'done'])
  expect(first.events.find(({ type }) => type === 'card')?.data.cards?.[0]).toMatchObject({ type: 'search_shop', name: '淦河岸老火锅' })
  expect(first.end.model).toContain('规则')

  // The session id is what lets "电话多少" find the hotpot shop from the question before.
  const next = await ask({ query: '电话多少', session_id: first.end.session_id }, token)
  expect(next.text).toContain('0715-5550103')
  expect(next.end.session_id).toBe(first.end.session_id)
})

test('guests meet the daily limit with and without a guest login, members don’t', async () => {
  const guest = backend.store.add(members, { nickname: '游客', guestDevice: 'phone' })
  const tokenOf = (id: number) => backend.tokens.issue({ kind: 'member', id })
  const thirdAnswer = async (device: string, token?: string) => {
    // Both allowed questions must end without a message; only then does the third tell whether the
    // limit holds.
    for (let asked = 0; asked < 2; asked++) expect((await ask({ query: '你好', device_id: device }, token)).end.message).toBeUndefined()
    return (await ask({ query: '你好', device_id: device }, token)).end.message
  }
  expect(await thirdAnswer('a')).toContain('已达上限')
  expect(await thirdAnswer('b', tokenOf(guest.id))).toContain('已达上限')
  // The same device on which the guest was just refused, now with a member's token: being a member
  // lifts the limit.
  expect(await thirdAnswer('b', tokenOf(1))).toBeUndefined()
  // Help is never refused.
  expect((await ask({ query: '我不想活了', device_id: 'a' })).text).toContain('12356')
})

// Odd codes must still get a proper reply with status 1: an id that no product has, an id that is
// no number, a `raw` that throws when turned into a string, and a plain number.
test.each([
  [{ raw: '1', type: 'merchant', merchantId: '1' }, { merchants: [{ name: '安家茶手作奶茶' }] }],
  [{ raw: 'product_1_101', type: 'product', merchantId: '1', productId: '101' }, { products: [{ name: '金桂珍珠奶茶' }] }],
  [{ raw: 'product_1_1', type: 'product', merchantId: '1', productId: '1' }, { products: [], ai_reply: expect.stringContaining('没找到') }],
  [{ raw: 'merchant_x', type: 'merchant', merchantId: 'x' }, { merchants: [], ai_reply: expect.stringContaining('没找到') }],
  [{ raw: { toString: 1 }, type: 'url' }, { merchants: [] }],
  [{ raw: 6901234, type: 'unknown' }, { merchants: [], ai_reply: expect.stringContaining('6901234') }],
])('a scanned code %j', async (scan, reply) => {
  // `scan_info` is JSON inside the JSON body, so it is encoded twice.
  const answer = await post('/api/ai-chat/scan', { query: '[扫码]', scan_type: scan.type, scan_id: null, scan_info: JSON.stringify(scan) })
  expect(await answer.json()).toMatchObject({ status: 1, ...reply })
})
