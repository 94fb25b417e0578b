import { connect } from 'node:net'
import { sql } from 'drizzle-orm'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { products } from '../catalog/products/tables'
import { area, get, post } from '../core/area'
import { type AnyFields, type Call, refuse } from '../core/call'
import { members } from '../identity/accounts/tables'
import { createApp, type RunningBackend, startBackend } from './backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Reply = Record<string, unknown> & { data: Record<string, unknown> }

async function ask(path: string, token = '', init: RequestInit = {}): Promise<Reply> {
  const response = await fetch(backend.url + path, { ...init, headers: { token, ...init.headers } })
  return response.json() as Promise<Reply>
}

const signIn = (body: object) => ask('/api/quorvex-business/login', '', {
  method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body),
})

test('a merchant’s login doesn’t stand for its owner', async () => {
  const { data } = await signIn({ username: 'anjiacha', password: 'vorlane123' })
  const refused = await ask('/api/auth/userinfo', String(data.token))
  expect(refused.status).toBe(0)
  // This word would log the whole phone out.
  expect(refused.msg).not.toContain('登录')
})

test('a wrong password, a forged and an ended token are refused with a reason', async () => {
  expect(await signIn({ username: 'anjiacha', password: 'wrong' })).toMatchObject({ status: 0, code: 1, msg: '账号或密码错误', message: '账号或密码错误' })
  // One of the staff, who has a door of their own.
  expect(await signIn({ username: '13800000003', password: 'vorlane123' })).toMatchObject({ status: 0, msg: '这是员工账号，请点“员工登录”' })
  const token = backend.tokens.issue({ kind: 'member', id: 1 })
  const ended = backend.tokens.issue({ kind: 'member', id: 1 }, -1)
  for (const bad of [`${token}x`, ended, 'nonsense', 'a.b.c']) {
    expect(await ask('/api/auth/userinfo', bad)).toMatchObject({ status: 0, msg: '请先登录' })
  }
})

test('the beginning of a token tells members apart and stays the same for one', () => {
  const beginning = (id: number) => backend.tokens.issue({ kind: 'member', id }).slice(0, 16)
  const ids = [1, 2, 11, 111, 1111, 99999]
  expect(new Set(ids.map(beginning)).size).toBe(ids.length)
  expect(backend.tokens.issue({ kind: 'member', id: 1 }, 5).slice(0, 16)).toBe(beginning(1))
})

test.each([
  ['broken JSON', '{"a":', 'application/json'],
  ['a list', '[1]', 'application/json'],
  ['a broken form', 'no boundary', 'multipart/form-data'],
])('%s is refused, and the backend goes on', async (_, body, type) => {
  const refused = await ask('/api/behavior/track', '', { method: 'POST', headers: { 'Content-Type': type }, body })
  expect(refused).toMatchObject({ status: 0, msg: expect.stringContaining('格式有误') })
  expect(await ask('/api/quorvex/check-version?current_version=1.0.5')).toMatchObject({ status: 1 })
})

test('a phone that leaves while its socket is refused does not stop the backend', async () => {
  const { port } = new URL(backend.url)
  await Promise.all(Array.from({ length: 20 }, () => new Promise<void>(done => {
    const phone = connect(Number(port), '127.0.0.1', () => {
      phone.write('GET // HTTP/1.1\r\nHost: town\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n', () => phone.resetAndDestroy())
    })
    phone.on('close', () => done())
  })))
  expect(await ask('/api/quorvex/check-version')).toMatchObject({ status: 1 })
})

test('a silent connection outlasts the two minutes for which a proxy goes on using it', async () => {
  const { headers } = await fetch(`${backend.url}/api/quorvex/check-version`)
  expect(Number(/timeout=(\d+)/.exec(headers.get('Keep-Alive')!)![1])).toBeGreaterThan(120)
})

test('handlers read fields of every form and under every name, and may refuse or fail', async () => {
  const rows = Array.from({ length: 30 }, (_, id) => id)
  const app = createApp(backend, [area({}, {
    'GET /api/rows': call => call.page(rows),
    'POST /api/echo': (call: Call<AnyFields>) => call.text('couponId', 'coupon_id'),
    'GET /api/refuses': () => refuse('已领完', 7),
    'GET /api/fails': () => { throw new Error('expected by this test') },
  }), area({ productDetail: get('/:id', call => call.pathId()), productSearch: get(() => 'list'), cartDetail: post(() => null) })])
  const reply = async (path: string, init?: RequestInit) => (await app.request(path, init)).json()

  expect(await reply('/api/rows?pagenum=3&pernum=12')).toMatchObject({ data: { list: rows.slice(24), total: 30, page: 3 } })
  expect(await reply('/api/rows?page=1&page=2&limit=5')).toMatchObject({ data: { list: rows.slice(0, 5) } })
  expect(await reply('/api/echo', { method: 'POST', body: new URLSearchParams({ coupon_id: '9' }) })).toMatchObject({ data: '9' })
  // Its phone left while it waited.
  expect(await reply('/api/echo', { method: 'POST', headers: { 'Content-Length': '9' }, body: '' })).toMatchObject({ status: 0, msg: '内容没有传完' })
  expect(await reply('/api/refuses')).toEqual({ status: 0, code: 7, msg: '已领完', message: '已领完' })
  expect(await reply('/api/fails')).toMatchObject({ status: 0, code: 500 })
  expect(await reply('/api/product/list')).toMatchObject({ data: 'list' })
  expect(await reply('/api/product/12')).toMatchObject({ data: 12 })
  expect(await reply('/api/nothing')).toMatchObject({ status: 0, code: 404 })
})

test('a refused call leaves nothing behind, and a lost reply is said again instead of done again', async () => {
  const { store } = backend
  const app = createApp(backend, [area({}, {
    'POST /api/grow': (call: Call<AnyFields>) => {
      const { id } = store.add(members, { nickname: call.text('name') })
      return call.text('name') ? { id } : refuse('缺少名字')
    },
    'POST /api/count': () => store.count(members),
  })])
  const send = async (path: string, body: object, key?: string, caller = 1) => {
    const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: caller }), ...key && { 'Idempotency-Key': key } }
    return (await app.request(path, { method: 'POST', headers, body: JSON.stringify(body) })).json()
  }
  const grow = (name: string, key?: string, caller?: number) => send('/api/grow', { name }, key, caller)
  const count = async () => (await send('/api/count', {}, 'same-question')).data
  const before = store.count(members)
  expect(await grow('', 'first-intent')).toMatchObject({ status: 0 })
  expect(await count()).toBe(before)

  const first = await grow('甲', 'first-intent')
  // Whoever asks again hears that it was done before.
  const again = { status: 1, data: first.data, repeated: true, msg: expect.stringMatching(/^\d\d:\d\d已经办好/) }
  expect(await Promise.all([grow('甲', 'first-intent'), grow('甲', 'first-intent')])).toMatchObject([again, again])
  // What only reads is read again.
  expect(await count()).toBe(before + 1)
  for (const again of [grow('甲', 'other-intent'), grow('甲', 'first-intent', 2), grow('甲')]) expect((await again).data.id).not.toBe(first.data.id)
})

test.each<[string, address: string, told: Record<string, string>, origin: string]>([
  ['a proxy beside the backend that speaks HTTPS for it', '127.0.0.1', { Proto: 'https' }, 'https://town.example'],
  ['a chain of them that calls the backend by another name', '::ffff:127.0.0.1', { Proto: 'https, http', Host: 'www.town.example, inner' }, 'https://www.town.example'],
  ['a stranger who pretends to be one', '203.0.113.9', { Proto: 'https', Host: 'elsewhere.test' }, 'http://town.example'],
  ['a proxy that says nonsense', '127.0.0.1', { Proto: 'javascript' }, 'http://town.example'],
])('links lead back to where the phone reached the town: through %s', async (_, remoteAddress, told, origin) => {
  const app = createApp(backend, [area({}, { 'POST /api/link': (call: Call<AnyFields>) => [call.origin, call.picture('image')] })])
  const headers = { 'Content-Type': 'application/json', ...Object.fromEntries(Object.entries(told).map(([what, value]) => [`X-Forwarded-${what}`, value])) }
  const body = JSON.stringify({ image: `${origin}/media/uploads/a-1.png` })
  const reply = await app.request('http://town.example/api/link', { method: 'POST', headers, body }, { incoming: { socket: { remoteAddress } } })
  expect(await reply.json()).toMatchObject({ data: [origin, '/media/uploads/a-1.png'] })
})

test('a full disk takes one line of the log, whatever is refused, and people go on when there is room', async () => {
  const { db } = backend.store
  const app = createApp(backend, [area({}, { 'POST /api/grow': (call: Call) => void call.store.add(members, { nickname: '长'.repeat(1e6) }) })])
  const grow = async () => (await app.request('/api/grow', { method: 'POST' })).json()
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => told.mockRestore())
  const [{ max_page_count: most }] = db.all<{ max_page_count: number }>(sql`pragma max_page_count`)
  db.all(sql`pragma max_page_count = 1`)
  expect([await grow(), await grow()]).toMatchObject([{ code: 500 }, { code: 500 }])
  expect(told.mock.calls).toEqual([[expect.stringContaining('磁盘满了')]])
  db.all(sql.raw(`pragma max_page_count = ${most}`))
  expect(await grow()).toMatchObject({ status: 1 })
})

test.each(['business', 'product'])('whoever searches a %s by hundreds of words gets an answer', async path => {
  expect(await ask(`/api/${path}?keyword=${encodeURIComponent('茶 '.repeat(700))}`)).toMatchObject({ status: 1 })
})

test('whoever searches after a shop has written without end gets an answer', async () => {
  backend.store.change(products, 101, { description: '长'.repeat(200_000) })
  expect(await ask(`/api/product?keyword=${encodeURIComponent('长长')}`)).toMatchObject({ data: { list: [{ id: 101 }] } })
})

test('an area that can’t be answered soundly stops the start', () => {
  const path = 'GET /api/twice/:id'
  expect(() => createApp(backend, [{ ...area({}, { [path]: () => 1 }), folder: 'one' }, { ...area({}, { 'GET /api/twice/:name': () => 2 }), folder: 'two' }]))
    .toThrow('answered twice: by one and by two')
  expect(() => area({}, { [path]: async () => 1 })).toThrow('is async')
})

test.each<[string, body: object, reply: object]>([
  ['a price turned round by a name', { name: '\u202e仅需¥16.8' }, { data: { name: '仅需¥16.8' } }],
  ['a name without end', { name: '长'.repeat(101) }, { status: 0, msg: '名称不能超过100字' }],
  ['a list without end', { images: Array(200).fill('/media/uploads/a-picture-of-the-town.png') }, { status: 0, msg: '内容过长' }],
  ['a picture elsewhere', { images: ['https://elsewhere.test/a.png'] }, { status: 0, msg: '图片地址无效，请重新上传' }],
  ['a picture out of its folder', { images: ['/media/../town.db'] }, { status: 0, msg: '图片地址无效，请重新上传' }],
  ['the town’s own picture', { images: ['http://localhost/media/uploads/a-1.png'] }, { data: { images: ['/media/uploads/a-1.png'] } }],
  ['fewer than nobody', { people: -3 }, { status: 0, msg: '人数须为1到20的整数' }],
  ['a sum that only a machine reads', { amount: '1e3' }, { status: 0, msg: '金额有误' }],
  ['a sum below a fen', { amount: '0.001' }, { status: 0, msg: '金额有误' }],
  ['a day that no year has', { date: '2026-02-30' }, { data: { date: '' } }],
  ['a sum', { amount: '19.99' }, { data: { amount: 1999 } }],
  ['a switch of every page', { on: '1', off: false, unclear: 'on' }, { data: { switches: [true, false, null, null] } }],
])('every handler is spared %s', async (_, body, reply) => {
  const app = createApp(backend, [area({}, {
    'POST /api/read': (call: Call<AnyFields>) => ({
      name: call.text('name'), images: call.pictures('images'), people: call.count('人数', 1, 20, 'people'), amount: call.fen('amount'), date: call.day('date') ?? '',
      switches: [call.flag('on'), call.flag('off'), call.flag('unclear'), call.flag('missing')],
    }),
  })])
  const response = await app.request('/api/read', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) })
  expect(await response.json()).toMatchObject(reply)
})

test.each<[login: 'member' | 'merchant' | 'staff', path: string, body?: object]>([
  ['member', '/api/booking/list?status=__proto__'],
  ['member', '/api/recommend-engine/list?type=__proto__'],
  ['merchant', '/api/merchant-dashboard/members?sort=constructor'],
  ['merchant', '/api/value-added/payment/list?status=constructor'],
  ['merchant', '/api/ai-product/analyze-text', { product_type: 'constructor', text: '奶茶 12元' }],
  ['merchant', '/api/ai-product/list', { product_type: 'constructor' }],
  ['merchant', '/api/merchant-voice-config/update', { voice_enabled: 'constructor' }],
  ['merchant', '/api/quorvex-business/ledger/records?date=9999-12-31'],
  ['member', '/api/contract/batch-sign', { contracts: [null] }],
  ['merchant', '/api/merchant-profile/photos', { photos: [null] }],
  ['member', '/api/products/batch-create', { products: [null] }],
  ['member', '/api/service/order', { business_id: 1, product_id: 101, spec_id: { toString: 1 } }],
  ['staff', '/api/cross-store-order/my-list?status=__proto__'],
  ['merchant', '/api/cross-store-order/business-ranking?sort=constructor'],
])('a %s who sends %s what stands in every object, or nothing, gets an answer', async (kind, path, body) => {
  const { code } = await ask(path, backend.tokens.issue({ kind, id: 1 }), body && { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) })
  expect(code).not.toBe(500)
})
