import { afterAll, beforeAll, expect, test } from 'vitest'
import { startBackend, type RunningBackend } from '../backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

async function ask(path: string, body?: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'member', id: 1 }) }
  const response = await fetch(backend.url + path, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json()
}
const act = (action: string) => ask('/api/merchant/interaction', { business_id: 1, action })

test('a follow counts once, a like goes with the next one, and the shop shows both wherever it stands', async () => {
  await act('follow')
  await act('like')
  const marked = { is_followed: true, follow_count: 8, is_liked: true, like_count: 6 }
  expect((await act('follow')).data).toMatchObject(marked)
  expect((await ask('/api/business/1')).data).toMatchObject(marked)
  expect((await ask('/api/business?keyword=安家茶')).data.list[0]).toMatchObject(marked)

  await act('like')
  await act('unfollow')
  expect((await act('unfollow')).data).toMatchObject({ is_followed: false, follow_count: 7, is_liked: false, like_count: 5 })
  expect(await act('bribe')).toMatchObject({ status: 0 })
})

test('a poster is made for nobody else', async () => {
  expect((await ask('/api/invite/merchant-poster/1?member_id=1')).data.member).toMatchObject({ nickname: '小安', invite_code: 'V000001' })
  expect(await ask('/api/invite/merchant-poster/1?member_id=2')).toMatchObject({ status: 0 })
})
