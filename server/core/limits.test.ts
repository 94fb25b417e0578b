/** What strangers may do without a login has an end, for each address and hour. */
import { request } from 'node:http'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { type RunningBackend, startBackend } from '../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test', settings: { proxies: ['127.0.0.1'] } }) })
afterAll(() => backend.close())

async function ask(path: string, body: object, from: string, token = '') {
  const headers = { 'Content-Type': 'application/json', 'X-Forwarded-For': from, token }
  return (await fetch(`${backend.url}/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })).json()
}

const shop = (person: number) => ({
  contact_phone: `139${String(person).padStart(8, '0')}`, industry_code: 'beauty', category_id: 1, store_name: '饺子馆', store_address: '书台街8号',
  legal_person_name: '林小满', legal_person_id: '42230119880520001X', account_holder: '林小满', bank_account: '6222020011112222', bank_name: '中国工商银行',
})

test.each([
  ['orders', 'food/booking', 60, () => ({ business_id: 3, product_id: 301 })],
  ['applications', 'business/apply', 10, shop],
])('%s', async (_, path, most, body) => {
  const guests = await Promise.all(['a guest', 'a second guest'].map(device_id => ask('auth/guest-login', { device_id }, '203.0.113.7')))
  // Who invents guests stays a stranger.
  const tokens = path.startsWith('food') ? ['', '', ...guests.map(({ data }) => data.token)] : ['']
  const replies = await Promise.all(Array.from({ length: most + 5 }, (_, person) => ask(path, body(person), '203.0.113.7', tokens[person % tokens.length])))
  expect(replies.filter(({ status }) => status === 1)).toHaveLength(most)
  expect(replies.find(({ status }) => status !== 1).msg).toMatch(/^操作太频繁/)
  expect(await ask(path, body(99), '203.0.113.8')).toMatchObject({ status: 1 })
  if (path.startsWith('food')) expect(await ask(path, body(99), '203.0.113.7', backend.tokens.issue({ kind: 'member', id: 1 }))).toMatchObject({ status: 1 })
})

test.each([
  ['likes', 'ugc/post/1/like', {}],
  ['follows', 'merchant/interaction', { business_id: 1, action: 'follow' }],
])('%s of guests whom somebody invents', async (_, path, body) => {
  const replies = await Promise.all(Array.from({ length: 105 }, async (_, phone) => {
    const { data: { token } } = await ask('auth/guest-login', { device_id: `phone ${phone}` }, '203.0.113.9')
    return ask(path, body, '203.0.113.9', token)
  }))
  expect(replies.filter(({ status }) => status === 1)).toHaveLength(100)
})

test('questions of guests whom somebody invents, on all addresses of one home', async () => {
  const question = (from: string, token = '', query = '你好') => ask('ai-chat/chat', { query, device_id: `phone ${Math.random()}` }, from, token)
  const replies = await Promise.all(Array.from({ length: 35 }, (_, line) => question(`2001:db8:1:ab${line + 10}::${line}`)))
  expect(replies.filter(({ status }) => status === 1)).toHaveLength(30)
  const home = '2001:db8:1:ab00::1'
  expect(await ask('ai-chat/scan', { query: '你好' }, home)).toMatchObject({ status: 0 })
  const others = [question('2001:db8:1:ac00::1'), question(home, backend.tokens.issue({ kind: 'member', id: 1 })), question(home, '', '我不想活了')]
  expect((await Promise.all(others)).map(({ status }) => status)).toEqual([1, 1, 1])
})

test.each([
  ['auth/consent', 'consents', { consent_type: 'privacy_policy', consent_version: '1.0' }, 'consent_version'],
  ['auth/guest-login', 'guests', { device_id: 'another phone' }, 'device_id'],
])('%s keeps neither long texts nor endless ones', async (path, what, body, field) => {
  expect(await ask(path, { ...body, [field]: 'x'.repeat(101) }, '203.0.113.10')).toMatchObject({ status: 0 })
  expect(await ask(path, body, '203.0.113.10')).toMatchObject({ status: 1 })
  for (let times = 1; times < 3000; times++) backend.limits.count(`${what} 203.0.113.10`, 3000)
  expect(await ask(path, { ...body, [field]: 'x' }, '203.0.113.10')).toMatchObject({ status: 0, msg: expect.stringMatching(/^操作太频繁/) })
})

test('who sends more than the memory holds and never ends makes room for whoever sends a photo', async () => {
  const size = 20 * 1024 * 1024
  const told: string[] = []
  const uploads = ['11', '11', '11', '11', '12', '12', '12'].map(from => {
    const headers = { 'Content-Type': 'multipart/form-data; boundary=x', 'Content-Length': size, 'X-Forwarded-For': `203.0.113.${from}` }
    const upload = request(`${backend.url}/api/upload/image`, { method: 'POST', headers }, reply => reply.on('data', text => told.push(String(text))))
    upload.on('error', () => {}).write(Buffer.alloc(size - 1))
    return upload
  })
  onTestFinished(() => uploads.forEach(upload => upload.destroy()))
  const tooMany = expect.stringContaining('现在上传的人太多')
  await expect.poll(() => told, { timeout: 20_000 }).toEqual([tooMany])
  const form = new FormData()
  form.append('file', new File([Uint8Array.of(0xff, 0xd8, 0xff), new Uint8Array(1e6)], 'photo.jpg'))
  const send = async () => (await fetch(`${backend.url}/api/upload/image`, { method: 'POST', headers: { token: backend.tokens.issue({ kind: 'member', id: 1 }) }, body: form })).json()
  await expect.poll(async () => [await send(), told], { timeout: 20_000 }).toEqual([expect.objectContaining({ status: 1 }), [tooMany, tooMany]])
})
