import { afterEach, beforeEach, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../backend'
import { shopMembers } from './tables'

let backend: RunningBackend
beforeEach(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterEach(() => backend.close())

async function ask(path: string, body: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: 1 }) }
  return (await fetch(backend.url + path, { headers, method: 'POST', body: JSON.stringify(body) })).json()
}

test.each([
  ['with nothing more than his name', {}, 1, {}],
  ['with his birthday and the number that WeChat confirms', { member_birthday: '1992-02-29', phone_code: 'sim.phone.1' }, 1, { birthday: '1992-02-29', phone: '13800000001' }],
  ['but not with a day that never was', { member_birthday: '1993-02-29' }, 0, undefined],
  ['but not with a number that nobody confirmed', { phone_code: '13900000000' }, 0, undefined],
])('a resident joins a shop %s', async (_, told, status, known) => {
  expect(await ask('/api/merchant-member/join', { merchant_id: 1, ...told })).toMatchObject({ status })
  const joined = backend.store.first(shopMembers, { shopId: 1, memberId: 1 })
  if (known) expect(joined).toMatchObject(known)
  else expect(joined).toBeUndefined()
})
