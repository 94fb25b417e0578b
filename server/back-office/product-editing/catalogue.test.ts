import { readFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { quotaOf, useAi } from '../../billing/ai-usage/quota'
import { products } from '../../catalog/products/tables'
import { type RunningBackend, startBackend } from '../../runtime/backend'
import { menu, priceList, shelf } from './sample-photos'

let backend: RunningBackend
beforeAll(async () => { backend = await startBackend({ port: 0, secret: 'test' }) })
afterAll(() => backend.close())

type Data = Record<string, unknown> & { id: number; list: Data[] }
interface Reply { status: number; msg: string; data: Data }

const ask = (kind: 'merchant' | 'employee', id: number) => async (path: string, body?: object, method = body ? 'POST' : 'GET'): Promise<Reply> => {
  const headers: Record<string, string> = { token: backend.tokens.issue({ kind, id }) }
  if (body && !(body instanceof FormData)) headers['Content-Type'] = 'application/json'
  const response = await fetch(`${backend.url}/api/${path}`, { method, headers, body: body instanceof FormData ? body : body && JSON.stringify(body) })
  return response.json() as Promise<Reply>
}
const teaShop = ask('merchant', 1)
const goodsShop = ask('merchant', 2)
const employee = ask('employee', 1)

const forResidents = async (id: number) => (await teaShop(`product/${id}`)).data
const newest = () => backend.store.first(products, [], '-id')!

test('what a merchant creates is on sale at once, at the price that they named', async () => {
  const dish = await teaShop('ai-product/create', { name: '桂花冻奶茶', sell_price: 18.5, spec: '大杯', unit: '杯', product_type: 'food', cover_image: '' })
  expect(await forResidents(dish.data.id)).toMatchObject({ name: '桂花冻奶茶', price: 18.5, business_type: 4, specs: [{ name: '大杯', price: 18.5 }] })
  const found = await teaShop(`product/list?keyword=${encodeURIComponent('桂花冻奶茶')}`)
  expect(found.data.list.map(({ id }) => id)).toContain(dish.data.id)
  expect(await teaShop('ai-chat/chat', { query: '桂花冻奶茶多少钱' })).toMatchObject({ data: { ai_reply: expect.stringMatching(/桂花冻奶茶，?18.50元/) } })

  const service = await goodsShop('ai-product/create', { name: '上门磨刀', price: 10, duration: 20, service_type: 3, service_area: '3公里内' })
  expect(await forResidents(service.data.id)).toMatchObject({ price: 10, business_type: 3, duration: 20 })
  expect(await teaShop('ai-chat/chat', { query: '磨刀多少钱' })).toMatchObject({ data: { ai_reply: expect.stringMatching(/青禾生活杂货的上门磨刀，?10元[。：]/) } })
  const listed = await goodsShop('ai-product/booking-service-list', { page: 1, pageSize: 50 })
  expect(listed.data.list).toMatchObject([{ name: '上门磨刀', price: 10, status: 1 }])
})

test('a batch is created whole or not at all, and the refusal names the row', async () => {
  const before = backend.store.count(products)
  const row = { name: '米饭', sell_price: 2, price: 2, stock: 0 }
  expect(await teaShop('ai-product/batch-create-menu', { dishes: [row, { ...row, name: ' ' }] })).toMatchObject({ status: 0, msg: '第2个：请填写名称' })
  expect(await teaShop('ai-product/batch-create-menu', { dishes: [row, { ...row, sell_price: -1 }] })).toMatchObject({ status: 0, msg: '第2个「米饭」：金额有误' })
  expect(backend.store.count(products)).toBe(before)
  expect(await teaShop('ai-product/batch-create-menu', { dishes: [row, row] })).toMatchObject({ status: 1, data: { success: 2 } })
  expect(newest()).toMatchObject({ name: '米饭', price: 200, stock: 0, type: 4, onSale: true })
})

test('an employee fills the shelf of their own shops alone, and the merchant puts it on sale', async () => {
  const row = { name: '竹编篮', sell_price: 25, status: 1 }
  expect(await employee('ai-product/batch-create-shop-products', { business_id: 16, products: [row] })).toMatchObject({ status: 0, msg: '无权操作该商家' })
  expect(await employee('ai-product/batch-create-shop-products', { business_id: 15, products: [row] })).toMatchObject({ status: 1 })
  const { id, onSale } = newest()
  expect(onSale).toBe(false)
  expect(await employee('ai-product/toggle-status', { business_id: 15, id, status: 1 })).toMatchObject({ status: 0 })
  expect(await goodsShop('ai-product/toggle-status', { id, status: 1 })).toMatchObject({ status: 1, data: { status: 1 } })
  // Tapped again in a list that is out of date.
  expect(await goodsShop('ai-product/toggle-status', { id, status: 1 })).toMatchObject({ data: { status: 1 } })
})

test('an update changes what it names, and a shop changes its own products alone', async () => {
  const { data: rice } = await goodsShop('ai-product/detail?id=1501&product_type=retail')
  expect(rice).toMatchObject({ sell_price: 39, spec_options: [{ name: '规格', values: ['5斤', '10斤\n72', '25斤\n168'] }] })
  const update = { id: 1501, product_type: 'retail', sell_price: 40, price: 48, spec_options: [{ name: '规格', values: ['5斤', '10斤\n73', '"特,装"'] }] }
  expect(await teaShop('ai-product/update', update)).toMatchObject({ status: 0, msg: '商品不存在或已删除' })
  expect(await goodsShop('ai-product/update', update)).toMatchObject({ status: 1 })
  expect(await forResidents(1501)).toMatchObject({
    name: '双溪新米', price: 40, original_price: 48, category: '粮油', tags: ['当季新米'],
    specs: [{ id: 1, name: '5斤', price: 40 }, { id: 2, name: '10斤', price: 73 }, { name: '"特,装"', price: 40 }],
  })
  expect(await goodsShop('ai-product/update', { ...update, spec_options: [{ name: '规格', values: ['5斤\n-3'] }] })).toMatchObject({ status: 0, msg: '规格的价格有误' })
  expect(await goodsShop('ai-product/update', { ...update, sell_price: 35, spec_options: [{ name: '规格', values: ['5斤\n40'] }] })).toMatchObject({ status: 0, msg: expect.stringContaining('售价') })

  await employee('ai-product/update', { business_id: 23, id: 2303, name: '冷烫', sell_price: 258, price: 258 })
  const { listPrice, ...perm } = backend.store.find(products, 2303)!
  expect(perm).toMatchObject({ name: '冷烫', price: 25800, duration: 150, giftCouponId: 13, onSale: true })
  expect(listPrice).toBeUndefined()
})

// What earlier versions kept: prices behind the names, or none in the groups, or none that the product costs.
test.each<[groups: string[][], sold: Record<string, number>, shown: string[]]>([
  [[['中杯', '大杯 16元'], ['原味', '珍珠 +2元']], { '中杯 原味': 12, '中杯 珍珠': 14, '大杯 原味': 16, '大杯 珍珠': 18 }, ['中杯 原味', '中杯 珍珠\n14', '大杯 原味\n16', '大杯 珍珠\n18']],
  [[['面值100元', '面值200元']], { 面值100元: 11, 面值200元: 22 }, ['面值100元\n11', '面值200元\n22']],
  [[], { 大杯: 12 }, ['大杯']],
])('%j of an earlier version costs what it did', async (groups, sold, shown) => {
  const specs = Object.entries(sold).map(([name, price], place) => ({ id: place + 1, name, price: price * 100 }))
  backend.store.change(products, 103, { price: 1200, specs, specGroups: groups.map(values => ({ name: '杯型', values })) })
  const { data } = await teaShop('ai-product/detail?id=103&product_type=food')
  expect(data.spec_options).toMatchObject([{ values: shown }])
  expect(await teaShop('ai-product/update', { id: 103, sell_price: data.sell_price, stock: 5, spec_options: data.spec_options })).toMatchObject({ status: 1 })
  expect(backend.store.find(products, 103)).toMatchObject({ price: 1200, stock: 5, specs })
})

test('a deleted product leaves the lists and stays on record', async () => {
  expect(await goodsShop('ai-product/delete', { id: 1502, product_type: 'retail' })).toMatchObject({ status: 1 })
  expect(await teaShop('product/1502')).toMatchObject({ status: 0 })
  expect(await goodsShop('ai-product/toggle-status', { id: 1502, status: 1 })).toMatchObject({ status: 0, msg: '商品不存在或已删除' })
  expect(backend.store.find(products, 1502)).toMatchObject({ name: '农家菜籽油', onSale: false })
})

test('products follow their category, and outlive it', async () => {
  const categoryOf = async (id: number) => (await forResidents(id)).category
  const { data } = await teaShop('product-category/list') as unknown as { data: Data[] }
  const [milkTea] = data
  expect(milkTea).toMatchObject({ name: '招牌奶茶', sort_order: 1 })
  expect(await teaShop(`product-category/${milkTea.id}`, { name: '鲜果茶', sort_order: 1 }, 'PUT')).toMatchObject({ status: 0, msg: '已有同名分类' })
  expect(await teaShop(`product-category/${milkTea.id}`, { name: '奶茶', sort_order: 1 }, 'PUT')).toMatchObject({ status: 1 })
  expect(await categoryOf(102)).toBe('奶茶')
  expect(await goodsShop(`product-category/${milkTea.id}`, undefined, 'DELETE')).toMatchObject({ status: 0 })
  expect(await teaShop(`product-category/${milkTea.id}`, undefined, 'DELETE')).toMatchObject({ status: 1 })
  const proposed = [{ name: '新品', sort_order: 1 }, { name: '热饮', sort_order: 2 }]
  await teaShop('product-category/batch-create', { categories: proposed })
  expect(((await teaShop('product-category/list')).data as unknown as Data[]).slice(-2)).toMatchObject(proposed.map(({ name }) => ({ name })))
  // Tens of thousands would hold everybody up.
  expect(await teaShop('product-category/batch-create', { categories: Array(101).fill({ name: '新品' }) })).toMatchObject({ status: 0, msg: '最多100个分类' })
  expect(await categoryOf(102)).toBe('')
})

test.each([['我是做卤菜店', '卤菜熟食'], ['我是理发店', '理发店'], ['我是美容店', '美容店'], ['我是造火箭的', '']])('%s calls for the categories of %s', async (store_description, store_type) => {
  const { data } = await teaShop('product-category/ai-generate', { store_description })
  expect(data.store_type).toBe(store_type)
  expect(data.categories).toHaveLength(store_type ? 5 : 0)
})

test('a product brings a gift of its own shop, which an employee can choose too', async () => {
  const gifts = await employee('merchant-coupon?type=bindable&business_id=23')
  expect(gifts.data.list.map(({ id }) => id)).toEqual([13])
  expect(await employee('merchant-coupon?business_id=23')).toMatchObject({ status: 0 })
  expect(await employee('merchant-coupon?type=bindable&business_id=16')).toMatchObject({ status: 0, msg: '无权操作该商家' })
  const product = { business_id: 23, name: '洗发水', price: 58, sell_price: 58 }
  expect(await employee('ai-product/create-v2', { ...product, coupon_id: 14 })).toMatchObject({ status: 0, msg: expect.stringContaining('优惠券') })
  expect(await employee('ai-product/create-v2', { ...product, coupon_id: 13 })).toMatchObject({ status: 1 })
  expect(newest()).toMatchObject({ name: '洗发水', giftCouponId: 13 })
})

test('what is no picture is refused, whatever it is called', async () => {
  const send = (content: BlobPart, type: string) => {
    const form = new FormData()
    form.set('file', new File([content], 'photo.jpg', { type }))
    return teaShop('ai-product/upload-file', form)
  }
  expect(await send('a text named .jpg', 'image/jpeg')).toMatchObject({ status: 0, msg: expect.stringContaining('图片') })
  expect(await send('\0\0\0\x18ftypheic', 'image/heic')).toMatchObject({ status: 0 })
  expect(await send(Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'), 'image/jpeg')).toMatchObject({ status: 1, data: { url: expect.stringMatching(/\.png$/) } })
})

async function upload(name: string): Promise<string> {
  const form = new FormData()
  form.set('file', new File([readFileSync(new URL(`../../tools/photos/samples/${name}.jpg`, import.meta.url))], name, { type: 'image/jpeg' }))
  return (await teaShop('ai-product/upload-file', form)).data.url as string
}

test('what stands on a menu, a price list and a shelf is read, and costs a merchant one use', async () => {
  const { store } = backend
  const left = () => quotaOf(store, 1, 'ai_create_product').remaining
  const before = left()
  expect(await teaShop('ai-product/recognize-menu', { image: await upload('menu') })).toMatchObject({
    status: 1, data: menu.map(({ name, price, spec, unit = '份', tastes }) => ({ name, sell_price: price, unit, ...spec && { spec }, ...tastes && { taste_tags: tastes } })),
  })
  expect(before - left()).toBe(1)
  expect(await teaShop('ai-product/recognize-booking', { image: await upload('price-list') }))
    .toMatchObject({ status: 1, data: priceList.map(({ name, price, minutes, description }) => ({ name, price, duration: minutes, ...description && { description } })) })
  expect(await teaShop('ai-product/recognize-shop-products', { image: await upload('shelf') }))
    .toMatchObject({ status: 1, data: shelf.map(({ name, price }) => ({ name, ...price && { sell_price: price } })), validation: { totalErrors: 1, results: [{ row: 5, field: 'sell_price' }] } })

  const used = left()
  expect(await teaShop('ai-product/recognize-menu', { image: await upload('document-idcard-front-lin') })).toMatchObject({ status: 0, msg: expect.stringContaining('没有读到菜名和价格') })
  const several = await Promise.all(['price-list', 'menu'].map(upload))
  const read = await employee('ai-product/recognize-shop-products', { business_id: 15, images: several, product_type: 'service' }) as unknown as { data: Data[] }
  expect(read.data).toHaveLength(priceList.length + menu.length)
  expect(read.data.at(-1)).toMatchObject({ name: '米饭', price: 2, image: several[1] })
  expect(left()).toBe(used)

  while (left()) useAi(store, 1, 'menu')
  expect(await teaShop('ai-product/recognize-menu', { image: '/media/uploads/none.jpg' })).toMatchObject({ status: 0, msg: expect.stringContaining('额度已用完') })
})

test('whoever sends many photos at once keeps nobody else from having one read', async () => {
  const [many, one] = await Promise.all(['shelf', 'price-list'].map(upload))
  const order: string[] = []
  const noted = async (who: string, reply: Promise<Reply>) => {
    expect(await reply).toMatchObject({ status: 1 })
    order.push(who)
  }
  await Promise.all([
    ...[1, 2].map(() => noted('many', employee('ai-product/recognize-shop-products', { business_id: 15, images: [many, many, many] }))),
    noted('one', goodsShop('ai-product/recognize-booking', { image: one })),
  ])
  expect(order[0]).toBe('one')
})

test('what was sold without a price waits off the shelf', async () => {
  const row = { name: '时价海鲜', sell_price: 0, price: 0 }
  for (const [path, body] of Object.entries({ 'batch-create-menu': { dishes: [row] }, 'batch-create-booking': { services: [row] }, 'batch-create-shop-products': { products: [{ ...row, status: 1 }] } })) {
    expect(await goodsShop(`ai-product/${path}`, body)).toMatchObject({ status: 1 })
    expect(newest()).toMatchObject({ name: '时价海鲜', price: 0, onSale: false })
  }
  expect(await employee('products/batch-create', { business_id: 15, business_type: '4', products: [{ name: '没有价格的菜' }] })).toMatchObject({ status: 1 })
  expect(newest()).toMatchObject({ name: '没有价格的菜', price: 0, onSale: false })
  expect(await goodsShop('ai-product/toggle-status', { id: newest().id, status: 1 })).toMatchObject({ data: { status: 1 } })
})

test('several sizes that somebody names become as many, each at its price', async () => {
  const { data } = await goodsShop('ai-product/analyze-text', { text: '红烧肉，大份38元，小份22元，按份卖', product_type: 'food' })
  expect(data).toEqual({ name: '红烧肉', price: 22, unit: '份', spec_options: [{ name: '规格', values: ['大份\n38', '小份'] }] })
  await goodsShop('ai-product/create', { ...data, product_type: 'food' })
  expect(newest()).toMatchObject({ name: '红烧肉', price: 2200, specs: [{ name: '大份', price: 3800 }, { name: '小份', price: 2200 }] })
})

test('a package tells what its merchant leaves out', async () => {
  const image = await upload('package')
  expect(await goodsShop('ai-product/analyze-text', { text: '39.8元一瓶', image })).toMatchObject({ data: { name: '山里人野桂花蜜', spec: '500g', price: 39.8, unit: '瓶' } })
  expect(await goodsShop('ai-product/analyze-text', { text: '桂花蜜，两瓶装75元', image })).toMatchObject({ data: { name: '桂花蜜', price: 75 } })
  // What is sold by weight has no size of its own.
  expect((await goodsShop('ai-product/analyze-text', { text: '沃柑，六块五一斤', image })).data).toEqual({ name: '沃柑', price: 6.5, unit: '斤' })
})
