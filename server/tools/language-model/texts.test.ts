/** What the app's "AI" writes: by the language model, within the facts, or by plain rules. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { IdentityKind } from '../../../src/types/identity'
import { aiUses } from '../../billing/ai-usage/tables'
import { dayOf } from '../../core/town-time'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { orders } from '../../sales/orders/tables'
import { openModel } from '.'
import { type Line, PlayedModel } from './played-model.fixture'

let played: PlayedModel, backend: RunningBackend
beforeAll(async () => {
  played = await PlayedModel.start()
  backend = await startBackend({ port: 0 })
})
beforeEach(async () => {
  played.asked.length = 0
  backend.settings.languageModel = await openModel({ address: played.address, name: 'small' })
})
afterAll(async () => {
  await backend.close()
  played.close()
})

async function ask(kind: IdentityKind, path: string, body?: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind, id: 1 }) }
  const response = await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })
  return response.json()
}
const fills = (input: object): Line => ({ calls: [{ name: 'fill', input }] })

test.each<[what: string, kind: IdentityKind, path: string, body: object | undefined, line: Line, shown: object]>([
  ['a resident’s post', 'member', 'ugc/ai-generate', { type: 'secondhand', description: '电动车骑了两年，原价2800，现在1200卖，在淦河大道自提' },
    fills({ title: '两年电动车转让', description: '骑了两年，车况好。', selling_price: 1200 }), { generated: { title: '两年电动车转让', selling_price: '1200', original_price: '2800' } }],
  ['a shop’s post', 'merchant', 'merchant-posts/ai-generate', { keywords: ['新品上市'], topic: '桂花乌龙上了' },
    fills({ title: '桂花乌龙上了', content: '闻着香，喝着润。', tags: '奶茶、桂花' }), { title: '桂花乌龙上了', content: '闻着香，喝着润。', tags: ['奶茶', '桂花'] }],
  ['a product said in one sentence', 'merchant', 'ai-product/analyze-text', { text: '桂花乌龙大杯卖18块，一杯一杯现泡', product_type: 'food' },
    fills({ name: '桂花乌龙', price: '18', spec: '大杯', unit: '杯', description: '每杯现泡。' }), { name: '桂花乌龙', price: 18, spec: '大杯', unit: '杯', description: '每杯现泡。' }],
  ['categories', 'merchant', 'product-category/ai-generate', { store_description: '修手表的' },
    fills({ categories: '换电池，换表带、洗油', store_type: '修表店' }), { store_type: '修表店', categories: [{ name: '换电池' }, { name: '换表带' }, { name: '洗油', sort_order: 3 }] }],
  ['a shop’s story', 'merchant', 'merchant-profile/expand-brand-story', {}, fills({ text: '一杯茶，慢慢泡。' }), { story: '一杯茶，慢慢泡。' }],
  ['its scenes', 'merchant', 'merchant-profile/generate-scene-tags', { keywords: ['江景'] }, fills({ text: '下班小坐、等人' }), { ambiance_tags: expect.arrayContaining(['江景', '下班小坐', '等人']) }],
  ['knowledge', 'merchant', 'knowledge/ai-generate', { topic: '留住老顾客', category: 'marketing' }, fills({ first: '记住口味：老顾客来了先问是不是老样子。', second: '没有标题' }), { count: 1 }],
  ['a message to members', 'merchant', 'agent/smart-scripts', { plan_type: 'recall' }, fills({ text: '好久没见，回来喝一杯。' }), { composed: '好久没见，回来喝一杯。' }],
])('%s', async (_, kind, path, body, line, shown) => {
  played.plays(line)
  expect(await ask(kind, path, body)).toMatchObject({ status: 1, data: shown })
  expect(played.asked).toHaveLength(1)
})

test('whatever the model does wrong, the page gets what plain rules write, for one use', async () => {
  const keywords = ['特色推荐']
  backend.settings.languageModel = undefined
  const { data: plain } = await ask('merchant', 'merchant-posts/ai-generate', { keywords })
  const uses = () => backend.store.count(aiUses, { shopId: 1 })
  for (const line of [
    fills({ content: '今天来，全场8折！' }), fills({ content: '买一送一，快来。' }), fills({ content: '打13900000009订位。' }), fills({ content: '好'.repeat(400) }),
    { text: '我不能写这个。' }, { status: 500 }, { then: 'breaks off' },
  ] satisfies Line[]) {
    backend.settings.languageModel = await openModel({ address: played.address, name: 'small' })
    const before = uses()
    played.plays(line)
    expect((await ask('merchant', 'merchant-posts/ai-generate', { keywords })).data).toEqual(plain)
    expect(uses()).toBe(before + 1)
  }
  // It rests after the last: nobody waits for it.
  played.asked.length = 0
  await ask('merchant', 'merchant-posts/ai-generate', { keywords })
  expect(played.asked).toEqual([])
})

test('the phone hears whether there is a model', async () => {
  expect((await ask('member', 'quorvex/ai-config-status')).data).toEqual({ has_qwen_key: true, has_dashscope_key: true, model: 'small' })
  backend.settings.languageModel = undefined
  expect((await ask('member', 'quorvex/ai-config-status')).data).toMatchObject({ has_qwen_key: false, has_dashscope_key: false })
})

test('members get the words that the merchant has read', async () => {
  played.plays(fills({ text: '好久没见，回来喝一杯。' }), fills({ text: '别的话。' }))
  const { data: { composed } } = await ask('merchant', 'agent/smart-scripts', { plan_type: 'recall' })
  expect((await ask('merchant', 'action-plan/generate-plan', { plan_type: 'recall' })).data.plan.content).toBe(composed)
})

test('a resident’s briefing is written once a day, and not told once it is no longer true', async () => {
  const { store } = backend
  const { id } = store.first(orders, { memberId: 1 })!
  store.change(orders, id, { state: 'booked', day: dayOf(), time: '14:00' })
  played.plays(fills({ text: '下午有预约，别忘了带核销码。' }))
  for (let time = 0; time < 2; time++) expect((await ask('member', 'member/ai-intelligence')).data).toMatchObject({ text: '下午有预约，别忘了带核销码。', source_type: 'llm' })
  expect(played.asked).toHaveLength(1)
  store.change(orders, id, { state: 'cancelled' })
  expect((await ask('member', 'member/ai-intelligence')).data.source_type).not.toBe('llm')
})
