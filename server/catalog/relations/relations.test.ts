import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { productLikes } from './tables'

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

test('a product’s like is named as it shall be, however often', async () => {
  const likeProduct = (action: string, target_id = 101) => ask('/api/merchant/interaction', { target_type: 'product', target_id, action })
  for (const action of ['like', 'like']) expect(await likeProduct(action)).toMatchObject({ status: 1 })
  expect(backend.store.count(productLikes, { memberId: 1, productId: 101 })).toBe(1)
  for (const action of ['unlike', 'unlike']) expect(await likeProduct(action)).toMatchObject({ status: 1 })
  expect(backend.store.count(productLikes, { memberId: 1 })).toBe(0)
  expect(await likeProduct('like', 99999)).toMatchObject({ status: 0, msg: '商品不存在' })
})

test('a poster is made for nobody else', async () => {
  expect((await ask('/api/invite/merchant-poster/1?member_id=1')).data.member).toMatchObject({ nickname: '小安', invite_code: 'V000001' })
  expect(await ask('/api/invite/merchant-poster/1?member_id=2')).toMatchObject({ status: 0 })
})
