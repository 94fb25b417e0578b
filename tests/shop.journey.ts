/** A resident finds a shop's page, takes to it, and passes it on. */
import { products } from '../server/catalog/products/tables'
import { relations } from '../server/catalog/relations/tables'
import { shops } from '../server/catalog/shops/tables'
import { codeIn } from './codes'
import { expect, type Phone, test } from './phone'

const openShop = (phone: Phone, id = 1) => phone.open(`/pages/mall/business-detail?id=${id}`)

test('likes and follows are the same for everybody who looks', async ({ phone }) => {
  const ownRelations = () => phone.backend.store.all(relations, { shopId: 1, memberId: 1 })
  await phone.login('member')
  await openShop(phone)
  const actions = phone.top.getByRole('navigation', { name: '快捷操作' })
  await actions.getByRole('button', { name: '关注 7' }).click()
  await actions.getByRole('button', { name: '点赞 5' }).click()
  await expect(actions.getByRole('button', { name: '已赞 6' })).toBeVisible()
  await expect.poll(ownRelations).toHaveLength(2)

  await phone.page.reload()
  await expect(actions.getByRole('button', { name: '已关注 8' })).toBeVisible()
  await actions.getByRole('button', { name: '已赞 6' }).click()
  await phone.top.getByRole('navigation', { name: '商家服务' }).getByRole('button', { name: '已关注' }).click()
  await expect(actions).toContainText('关注 7点赞 5')
  await expect.poll(ownRelations).toEqual([])
})

test('the poster’s code leads back to the shop and names who invited', async ({ phone }) => {
  await phone.login('member')
  await openShop(phone)
  await phone.top.getByRole('navigation', { name: '商家服务' }).getByRole('button', { name: '分享' }).click()
  const poster = phone.top.getByRole('dialog', { name: '推广海报' })
  const download = phone.page.waitForEvent('download')
  await poster.getByRole('button', { name: '保存到相册' }).click()
  // Drawing it may take a while on a busy machine.
  expect((await download).suggestedFilename()).toBe('安家茶手作奶茶.png')
  await expect(phone.toast('已保存')).toBeVisible()

  // The lower part, where the code is, in shades of grey: a whole picture takes long to leave the page.
  const shades = await poster.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    const size = canvas.width / 2
    const { data } = canvas.getContext('2d')!.getImageData(size / 2, canvas.height - size - 100, size, size)
    return Array.from({ length: size * size }, (_, pixel) => data[pixel * 4])
  })
  const link = await codeIn(shades)
  expect(link).toBe(`${phone.backend.url}/#/pages/chat/chat?scene=V000001%2C1&page=card-shop`)

  await poster.getByRole('button', { name: '关闭' }).click()
  await phone.top.getByRole('button', { name: '转发' }).click()
  const menu = phone.page.getByRole('dialog', { name: '转发' })
  await expect(menu).toContainText(`安家茶手作奶茶 - Vorlane推荐好店${phone.backend.url}/#/pages/mall/business-detail?id=1`)
})

test('each kind of shop lays out what it sells, and back leads to where one was', async ({ phone }) => {
  await phone.login('member')
  for (const [id, shelf] of [[15, '零售货架'], [23, '服务项目'], [31, '上门项目'], [1, '餐饮菜单']] as const) {
    await openShop(phone, id)
    await expect(phone.top.getByRole('heading', { name: shelf })).toBeVisible()
  }
  const dish = phone.top.getByRole('button', { name: '手打柠檬茶' })
  await dish.scrollIntoViewIfNeeded()
  const scroller = phone.page.locator('[data-page="pages/mall/business-detail"] .page-scroll')
  const place = await scroller.evaluate(element => element.scrollTop)
  await dish.click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/product-food')
  await phone.page.goBack()
  await expect(dish).toBeVisible()
  expect(await scroller.evaluate(element => element.scrollTop)).toBe(place)

  await phone.top.getByRole('button', { name: '客服', exact: true }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat-detail')
})

test('a shop of which little is known still has its page; an unknown one says so', async ({ phone }) => {
  const { store } = phone.backend
  const name = '满100%减 "老张" 🍜 <b>面馆</b> & 茶'
  store.change(shops, 2, { name, phone: '', hours: '', latitude: 0, longitude: 0, pictures: [], logo: '/gone.png', tags: [] })
  store.remove(products, { shopId: 2 })

  await openShop(phone, 2)
  await expect(phone.top.getByRole('heading', { name })).toBeVisible()
  await expect(phone.top).toContainText('还没有上架商品')
  const actions = phone.top.getByRole('navigation', { name: '快捷操作' })
  for (const [action, answer] of [['电话', '暂无电话'], ['导航', '暂无位置信息']]) {
    await actions.getByRole('button', { name: action }).click()
    await expect(phone.toast(answer)).toBeVisible()
  }
  await actions.getByRole('button', { name: '点赞' }).click()
  await phone.top.getByRole('dialog', { name: '请先登录' }).getByRole('button', { name: '取消' }).click()
  await phone.top.getByRole('button', { name: '立即预约' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/booking')
  expect(decodeURIComponent(new URL(phone.page.url()).hash)).toContain(`business_name=${name}`)

  await openShop(phone, 999)
  await expect(phone.top.getByText('商家不存在')).toBeVisible()
})
