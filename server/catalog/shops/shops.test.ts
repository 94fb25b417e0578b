import { afterAll, beforeAll, expect, test } from 'vitest'
import { claims } from '../../promotion/coupons/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { products } from '../products/tables'
import { shops } from './tables'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

interface Row { id: number; name: string; business_id: number; business_type: number; distance?: number; recommended_coupon: { id: number } | null }
async function ask(path: string, init?: RequestInit) {
  const reply = await fetch(backend.url + path, init)
  return reply.json() as Promise<{ status: number; msg: string; data: { list: Row[]; total: number } }>
}
const names = (rows: Row[]) => rows.map(({ name }) => name)

test('shops come nearest first, whether the place is given or was the member’s last', async () => {
  const body = JSON.stringify({ latitude: 29.7281, longitude: 113.8923, pagenum: 1, pernum: 3 })
  const given = await ask('/api/business', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body })
  expect(names(given.data.list)[0]).toBe('畅流管道疏通')
  const distances = given.data.list.map(({ distance }) => distance!)
  expect(distances).toEqual([...distances].sort((a, b) => a - b))

  const remembered = await ask('/api/business?sort=distance&pageSize=6', { headers: { token: backend.tokens.issue({ kind: 'member', id: 8 }) } })
  expect(names(remembered.data.list)[0]).toBe('灯下书屋')
})

test('a shop in a list brings the coupon that the asker can claim there', async () => {
  const ofShops = async (member: number) => {
    const { data } = await ask('/api/business?keyword=藕香人家', { headers: { token: backend.tokens.issue({ kind: 'member', id: member }) } })
    return data.list[0].recommended_coupon
  }
  expect(await ofShops(1)).toMatchObject({ id: 5 })
  backend.store.add(claims, { couponId: 5, memberId: 1, code: 'Q00000000001', terms: null })
  expect(await ofShops(1)).toBeNull()
})

test.each([
  ['keyword=美甲', '十指小屋美甲'],
  ['keyword=热干面', '樟树下热干面'],
  ['keyword=奶茶%20青砖', '安家茶手作奶茶'],
  ['business_type=service&district_code=421281', '畅流管道疏通'],
  ['category_id=75', '枝上鲜果'],
  ['district_code=420100&business_type=1', '灯下书屋'],
])('shops by %s', async (query, first) => {
  expect(names((await ask(`/api/business?${query}`)).data.list)[0]).toBe(first)
})

test('a shop of which only the city is known is found in each of its districts, and in no other city', async () => {
  const { districtCode } = backend.store.find(shops, 2)!
  backend.store.change(shops, 2, { districtCode: '421200' })
  const isListed = async (region: string) => (await ask(`/api/business?district_code=${region}&pageSize=99`)).data.list.some(({ id }) => id === 2)
  expect([await isListed('421202'), await isListed('421281'), await isListed('420106')]).toEqual([true, true, false])
  backend.store.change(shops, 2, { districtCode })
})

test('a shop shows its whole menu; the town’s list takes turns and leaves out what isn’t sold', async () => {
  const menu = await ask('/api/product/list?business_id=5&business_type=4&pageSize=5&page=2')
  expect(menu.data).toMatchObject({ total: 8, list: [{ business_id: 5 }, { business_id: 5 }, { business_id: 5 }] })

  backend.store.change(products, 101, { onSale: false })
  const { data: { list } } = await ask('/api/product?page=1&pageSize=12&business_type=4')
  expect(new Set(list.map(product => product.business_id)).size).toBe(12)
  expect(list.every(product => product.business_type === 4 && product.id !== 101)).toBe(true)
  expect(await ask('/api/product/101')).toMatchObject({ status: 0, msg: '商品不存在或已下架' })
})

test.each(['蛋糕', '美甲', '家政', '水果'])('the offered search word %s finds shops and products', async word => {
  expect((await ask(`/api/business?keyword=${word}&per_page=20`)).data.total).toBeGreaterThan(0)
  expect((await ask(`/api/product?keyword=${word}&per_page=20`)).data.total).toBeGreaterThan(0)
})

test('a search knows what was changed a moment ago, by whole words and by single characters', async () => {
  const found = async (keyword: string, list = 'product') => names((await ask(`/api/${list}?keyword=${encodeURIComponent(keyword)}&pageSize=50`)).data.list)
  backend.store.change(products, 1503, { name: '野生蓝莓酱' })
  for (const word of ['蓝莓', '野生蓝莓酱', '酱', '蓝莓 青禾']) expect(await found(word)).toContain('野生蓝莓酱')
  expect(await found('蓝莓酱', 'business')).toEqual(['青禾生活杂货'])
  for (const word of ['生蓝', '"蓝莓" OR 1', '%', '莓蓝']) expect([word, (await found(word)).includes('野生蓝莓酱')]).toEqual([word, word === '生蓝'])

  backend.store.change(products, 1503, { onSale: false })
  expect(await found('蓝莓')).toEqual([])
})

test('what a merchant tells of their shop stands under its name, is found, and is told by the assistant and in their posts', async () => {
  const headers = { 'Content-Type': 'application/json', token: backend.tokens.issue({ kind: 'merchant', id: 2 }) }
  const asMerchant = async (path: string, body?: object) =>
    (await (await fetch(`${backend.url}/api/${path}`, { headers, ...body && { method: 'POST', body: JSON.stringify(body) } })).json()).data
  await asMerchant('merchant-dashboard/update-profile', { ...await asMerchant('merchant-dashboard/profile'), description: '修车补胎，立等可取！\n刹车也调。' })

  const { data: { list } } = await ask(`/api/business?keyword=${encodeURIComponent('补胎')}`)
  expect(list).toMatchObject([{ id: 15, description: '修车补胎，立等可取', intro: '修车补胎，立等可取！\n刹车也调。' }])
  for (const query of ['青禾生活杂货', '哪里可以补胎']) expect(await asMerchant('ai-chat/chat', { query })).toMatchObject({ ai_reply: expect.stringContaining('修车补胎，立等可取') })
  expect(await asMerchant('merchant-posts/ai-generate', { topic: '开门了' })).toMatchObject({ content: expect.stringContaining('修车补胎，立等可取') })
})
