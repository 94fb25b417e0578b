/** What strangers may do without a login has an end, for each address and hour. */
import { afterAll, beforeAll, expect, test } from 'vitest'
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
  const { data: { token } } = await ask('auth/guest-login', { device_id: 'a phone' }, '203.0.113.7')
  // Who invents a guest stays a stranger.
  const replies = await Promise.all(Array.from({ length: most + 5 }, (_, person) => ask(path, body(person), '203.0.113.7', path.startsWith('food') && person % 2 ? token : '')))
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
