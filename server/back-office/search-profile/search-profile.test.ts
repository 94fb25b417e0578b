import { afterAll, beforeAll, expect, test } from 'vitest'
import { describeShop } from '../../catalog/shops/changes'
import { shops } from '../../catalog/shops/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

async function ask(merchant: number, method: string, path = '', body?: object) {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: merchant }) }
  return (await fetch(`${backend.url}/api/merchant-profile${path}`, { method, headers, body: body && JSON.stringify(body) })).json()
}
const found = async (keyword: string) =>
  (await (await fetch(`${backend.url}/api/business?keyword=${encodeURIComponent(keyword)}`)).json()).data.list.map(({ id }: { id: number }) => id)

test('a shop without a profile gets one from what the town knows, and what the merchant wrote stays', async () => {
  expect((await ask(2, 'GET')).data).toBeNull()
  const filled = (await ask(2, 'POST', '/enrich')).data
  expect(filled).toMatchObject({ business_id: 15, business_hours: expect.stringContaining(':'), signature_products: expect.any(Array) })

  await ask(2, 'PUT', '', { ...filled, brand_story: '我们只卖自己也吃的。', signature_products: ['手擀面'], popular_tags: [], store_photos: [] })
  const again = (await ask(2, 'POST', '/enrich')).data
  expect(again).toMatchObject({ brand_story: '我们只卖自己也吃的。', signature_products: ['手擀面'] })
  expect(again.popular_tags).not.toEqual([])
  expect((await ask(2, 'POST', '/expand-brand-story')).data.story).toMatch(/^我们只卖自己也吃的。./)
})

test('hours follow the shop’s settings, until the profile is told others', async () => {
  const hours = async () => (await ask(2, 'GET')).data.business_hours
  describeShop(backend.store, 15, { hours: '10:00-21:00' })
  expect(await hours()).toBe('10:00-21:00')
  await ask(2, 'PUT', '', { business_hours: '全天' })
  describeShop(backend.store, 15, { hours: '11:00-20:00' })
  expect(await hours()).toBe('全天')
})

test('what one pays is what the profile says of one person', async () => {
  const shown = async () => (await (await fetch(`${backend.url}/api/business/15`)).json()).data.price_range
  for (const [price_range, words] of [['30-60元/人', '人均¥45'], ['奶茶9-19元，人均 22.5', '人均¥22.50'], ['￥80 每位', '人均¥80'], ['两人餐98元', ''], ['50/人', '人均¥50'], ['', '']]) {
    await ask(2, 'PUT', '', { price_range })
    expect([price_range, await shown()]).toEqual([price_range, words])
  }
})

test('a shop without tags of its own shows those of its profile, and the story that it tells', async () => {
  backend.store.change(shops, 25, { tags: [], intro: '镇上的老店。' })
  await ask(3, 'PUT', '', { service_items: ['推拿'], facilities: ['临河有座'], popular_tags: ['现熬'], has_wifi: 1, ambiance: '写得太长的话是一句话，不是标签', brand_story: '第一口锅是外婆的。' })
  expect((await (await fetch(`${backend.url}/api/business/25`)).json()).data).toMatchObject({
    tags: ['现熬', '免费WiFi', '临河有座', '推拿'], description: '镇上的老店', intro: '镇上的老店。\n第一口锅是外婆的。',
  })
})

test('people find a shop by what its profile says, in its words and in theirs', async () => {
  const said = ['手冲教学', '有包间', '户外座位', '露天', '可配送', '送货上门', '祖父留下的铜壶']
  for (const word of said) expect([word, (await found(word)).includes(1)]).toEqual([word, false])
  await ask(1, 'PUT', '', { service_items: ['手冲教学'], private_room: 1, outdoor_seating: 1, delivery_available: 1, brand_story: '茶是用祖父留下的铜壶烧的。' })
  for (const word of said) expect([word, (await found(word)).includes(1)]).toEqual([word, true])
})

test('the tags that were sent come back among the new ones; the album keeps its order and only the town’s pictures', async () => {
  expect((await ask(1, 'POST', '/generate-scene-tags', { keywords: ['江景露台'] })).data.ambiance_tags).toEqual(expect.arrayContaining(['江景露台', '温馨舒适']))
  const photos = ['/media/town/shop-milktea-1.svg', '/media/town/dish-milktea-1.svg'].map((url, order) => ({ url, caption: '', order: 9 - order, isCover: order === 1 }))
  expect((await ask(1, 'POST', '/photos', { photos })).data.store_photos).toMatchObject([{ order: 0, isCover: false }, { order: 1, isCover: true }])
  expect(await ask(1, 'POST', '/photos', { photos: [{ url: 'https://elsewhere.example/a.jpg' }] })).toMatchObject({ status: 0 })
  expect((await ask(1, 'GET')).data.store_photos).toHaveLength(2)
})
