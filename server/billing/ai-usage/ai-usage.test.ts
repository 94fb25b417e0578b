import { afterAll, beforeAll, expect, test } from 'vitest'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { faultsOfLedger } from '../money/adds-up'
import { useAi } from '.'
import { quotaOf } from './quota'

const SHOP = 15
let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Reply { status: number; msg: string; data: Record<string, never> & { list: { calls: number }[]; total: number } }

async function ask(path: string, body?: object): Promise<Reply> {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: 2 }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json() as Promise<Reply>
}

test('a use stands in the log, in the summary and in every sum', async () => {
  const sums = async () => [
    (await ask('ai-quota/consume-overview')).data.total_calls,
    (await ask('ai-quota/consume-log?quota_key=ai_create_product')).data.total,
    (await ask('ai-quota/consume-detail')).data.total,
    (await ask('ai-quota/consume-daily-trend')).data.list.at(-1)!.calls,
    (await ask('ai-quota/consume-by-service')).data.list.reduce((sum, { calls }) => sum + calls, 0),
    (await ask('ai-quota/summary')).data.ai_create_product['used'],
  ] as number[]
  const before = await sums()
  useAi(backend.store, SHOP, 'retail', '识别出1件商品')
  expect(await sums()).toEqual(before.map(sum => sum + 1))
})

test('the month\'s uses go first, then a pack that was paid; after the last one the AI refuses', async () => {
  const { store } = backend
  const left = () => quotaOf(store, SHOP, 'ai_scripts').remaining
  while (left()) useAi(store, SHOP, 'generate')
  expect(() => useAi(store, SHOP, 'generate')).toThrow('额度已用完')

  const { data: packages } = await ask('ai-quota/packages') as unknown as { data: { id: number; quota_key: string }[] }
  const { data } = await ask('ai-quota/purchase-app', { package_id: packages.find(({ quota_key }) => quota_key === 'ai_scripts')!.id })
  const { paySign } = data.pay_params as { paySign: string }
  expect(left()).toBe(0)
  for (let told = 0; told < 2; told++) await ask('wechat-pay/notify', { paySign, result_code: 'SUCCESS' })
  expect(left()).toBe(100)
  expect(useAi(store, SHOP, 'generate').fromPack).toBe(true)
  expect(left()).toBe(99)
  expect((await ask('value-added/payment/list')).data.list[0]).toMatchObject({ service_name: 'AI话术 100次', status: 'success', amount: '19.00' })
  expect(faultsOfLedger(store)).toEqual([])
})
