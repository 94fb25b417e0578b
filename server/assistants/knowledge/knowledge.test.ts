/*
 * Sends topics to a running backend as merchant 1 and checks the reply, the stored entries and the
 * count of AI uses together. All cases share one backend and its store, so uses are compared with
 * the count before, and entries are found by their topic as title.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { aiUses } from '../../billing/ai-usage/tables'
import { products } from '../../catalog/products/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { knowledge } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

test.each([
  ['修鞋要多久', ['修鞋跟大约40分钟。']],
  ['修鞋多少钱？', ['修鞋跟25元。']],
  ['营业时间', ['营业时间是09:30-22:30。']],
  ['手机贴膜多少钱', undefined],
  ['为什么要办会员', undefined],
])('a question as a topic is answered from the records, or costs no use of the AI: %s', async (topic, told) => {
  const { store } = backend
  // Added by the first case alone, since the store lasts. The price 2500 is told as 25元 and the
  // duration 40 as 40分钟.
  if (!store.has(products, { name: '修鞋跟' })) store.add(products, { shopId: 1, name: '修鞋跟', type: 2, price: 2500, duration: 40 })
  const before = store.count(aiUses, { shopId: 1 })
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: 1 }) }
  const response = await fetch(`${backend.url}/api/knowledge/ai-generate`, { method: 'POST', headers, body: JSON.stringify({ topic, category: 'industry' }) })
  expect(await response.json()).toMatchObject(told ? { status: 1, data: { count: told.length } } : { status: 0, msg: expect.stringContaining('写下您的答案') })
  // A refused topic must leave no entry behind, either.
  expect(store.all(knowledge, { shopId: 1, title: topic }).map(({ content }) => content)).toEqual(told ?? [])
  expect(store.count(aiUses, { shopId: 1 }) - before).toBe(told ? 1 : 0)
})
