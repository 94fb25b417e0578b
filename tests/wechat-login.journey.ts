/** In WeChat's own browser a login leaves the app, which goes on where it was when it starts again. */
import { addShop } from '../server/catalog/shops/changes'
import { expect, test } from './phone'
import { openWechat, wechatBrowser } from './wechat'

test.use({ sample: false, userAgent: wechatBrowser })

test('a login by WeChat keeps what was typed and chosen, and leads back from the login page', async ({ phone }) => {
  const { page, top, backend } = phone
  const closeWechat = await openWechat(backend)
  addShop(backend.store, 1, { name: '张姐牛肉面', type: 4, categoryId: 1, address: '武侯祠大街12号', latitude: 30.64, longitude: 104.04 })

  const order = { business_id: 1, business_type: 4, name: '红烧牛肉面', price: 18, quantity: 1, foodMode: 'takeout' }
  await phone.open(`/pages/mall/confirm-booking?data=${encodeURIComponent(JSON.stringify(order))}`)
  await top.getByRole('button', { name: '点击选择配送地址' }).click()
  await page.getByRole('button', { name: '张姐牛肉面' }).click()
  await top.getByRole('textbox', { name: '门牌号' }).fill('二楼')
  await top.getByRole('textbox', { name: '联系电话' }).fill('13900001111')
  await top.getByRole('button', { name: '提交订单' }).click()
  await top.getByRole('checkbox').check()
  await top.getByRole('button', { name: '微信授权登录' }).click()
  await expect(phone.toast('登录成功')).toBeVisible()
  await expect(top).toContainText('武侯祠大街12号')
  await expect(top.getByRole('textbox', { name: '门牌号' })).toHaveValue('二楼')
  await expect(top.getByRole('textbox', { name: '联系电话' })).toHaveValue('13900001111')

  await page.evaluate(() => ['memberToken', 'memberInfo', 'token'].forEach(key => localStorage.removeItem(key)))
  await phone.open('/pages/mall/business-detail?id=1')
  const ways = top.getByRole('navigation', { name: '快捷操作' })
  await ways.getByRole('button', { name: '关注' }).click()
  await top.getByRole('button', { name: '去登录' }).click()
  await top.getByRole('checkbox').check()
  await top.getByRole('button', { name: '微信接入' }).click()
  await expect(top).toHaveAttribute('data-page', 'pages/mall/business-detail')
  await ways.getByRole('button', { name: '关注' }).click()
  await expect(ways.getByRole('button', { name: '已关注' })).toBeVisible()
  closeWechat()
})
