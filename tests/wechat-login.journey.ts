/** In WeChat's own browser a login leaves the app, which goes on where it was when it starts again. */
import { addShop } from '../server/catalog/shops/changes'
import { runCommand } from '../server/core/commands'
import { bindPhone } from '../server/identity/accounts/changes'
import { smsCodes } from '../server/identity/phone-binding/tables'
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

test('whoever lost their phone finds their account again in WeChat, by their number', async ({ phone }) => {
  const { top, backend } = phone
  const closeWechat = await openWechat(backend)
  const logIn = async (told: string, leadsTo: string) => {
    await phone.open('/pages/login/login')
    await top.getByRole('checkbox').check()
    await top.getByRole('button', { name: '微信接入' }).click()
    await expect(phone.toast(told)).toBeVisible()
    await expect(top).toHaveAttribute('data-page', leadsTo)
  }
  await logIn('登录成功', 'pages/chat/chat')
  const own = await phone.stored('mid')
  const number = '13900001111'
  bindPhone(backend.store, own, number)
  expect(() => runCommand(backend, ['new-phone', number, number])).toThrow('全部失效')
  runCommand(backend, ['new-phone', number, number, 'yes'])

  await logIn('绑定您的手机号', 'pages/my/bind-phone')
  expect(await phone.stored('mid')).not.toBe(own)
  await top.getByRole('textbox', { name: '手机号' }).fill(number)
  await top.getByRole('button', { name: '获取验证码' }).click()
  await expect(top.getByRole('status').filter({ hasText: '一小时内有效' })).toBeVisible()
  const { code } = backend.store.first(smsCodes, { phone: number })!
  await top.getByRole('textbox', { name: '验证码' }).fill(code)
  await top.getByRole('button', { name: '确认绑定' }).click()
  await expect(phone.toast('绑定成功')).toBeVisible()
  expect(await phone.stored('mid')).toBe(own)
  closeWechat()
})
