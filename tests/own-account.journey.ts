/** In a town without the sample everybody keeps their own account, on whatever phone they use. */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Browser } from '@playwright/test'
import { addShop } from '../server/catalog/shops/changes'
import { smsCodes } from '../server/identity/phone-binding/tables'
import type { RunningBackend } from '../server/runtime/backend'
import { expect, Phone, test } from './phone'

test.use({ sample: false })

const NUMBER = '13900001111'

async function phoneWith(browser: Browser, backend: RunningBackend, userAgent?: string) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, userAgent, reducedMotion: 'reduce' })
  const phone = new Phone(await context.newPage(), backend)
  await phone.store('has_agreed_privacy', true)
  return phone
}

/** From the page that needs a login, and back to it. */
async function logInByNumber(phone: Phone) {
  await phone.top.getByRole('button', { name: '去登录' }).click()
  await phone.top.getByRole('checkbox').check()
  await phone.top.getByRole('button', { name: '手机号接入' }).click()
  const panel = phone.page.getByRole('dialog', { name: '手机号登录' })
  await panel.getByLabel('手机号').fill(NUMBER)
  await panel.getByRole('button', { name: '获取验证码' }).click()
  await expect(phone.toast('验证码已发送')).toBeVisible()
  await panel.getByLabel('验证码').fill(phone.backend.store.first(smsCodes, { phone: NUMBER })!.code)
  await panel.getByRole('button', { name: '登录', exact: true }).click()
  await expect(phone.toast('登录成功')).toBeVisible()
}

test('what somebody follows is there on another phone, by their number', async ({ phone, browser }) => {
  addShop(phone.backend.store, 1, { name: '张姐牛肉面', type: 4, categoryId: 1 })
  await phone.open('/pages/mall/business-detail?id=1')
  const ways = phone.top.getByRole('navigation', { name: '快捷操作' })
  await ways.getByRole('button', { name: '关注' }).click()
  await logInByNumber(phone)
  await ways.getByRole('button', { name: '关注' }).click()
  await expect(ways.getByRole('button', { name: '已关注' })).toBeVisible()

  phone.backend.store.remove(smsCodes, { phone: NUMBER })
  const other = await phoneWith(browser, phone.backend)
  await other.open('/pages/my/my-interaction')
  await logInByNumber(other)
  await expect(other.top.getByText('张姐牛肉面')).toBeVisible()
})

test('WeChat says who pays, and the payment goes on with the sum that was typed', async ({ phone, browser }) => {
  // WeChat asks nobody anything: it sends its user back with a code.
  const wechat = createServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://wechat')
    if (pathname === '/sns/oauth2/access_token') return void response.end(JSON.stringify({ openid: `openid-${searchParams.get('code')}` }))
    response.writeHead(302, { Location: `${searchParams.get('redirect_uri')}?code=laoli&state=${searchParams.get('state')}` }).end()
  })
  await new Promise<void>(resolve => void wechat.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(wechat.address() as AddressInfo).port}`
  phone.backend.settings.wechat = { id: 'town', secret: 'key', asks: address, tells: address }
  addShop(phone.backend.store, 1, { name: '张姐牛肉面', type: 4, categoryId: 1 })

  const visitor = await phoneWith(browser, phone.backend, 'Mozilla/5.0 (Linux; Android 14) Chrome/120 Mobile MicroMessenger/8.0')
  await visitor.open()
  await visitor.open('/pages/payment/pay?business_id=1')
  await visitor.top.getByLabel('支付金额').fill('23.5')
  await visitor.top.getByRole('button', { name: '微信支付' }).click()
  await visitor.top.getByRole('checkbox').check()
  await visitor.top.getByRole('button', { name: '微信授权登录' }).click()
  await expect(visitor.toast('登录成功')).toBeVisible()
  await expect(visitor.top.getByRole('button', { name: '微信支付' })).toHaveText('微信支付 ¥23.50')
  expect(await visitor.stored('openid')).toBe('openid-laoli')
  expect(visitor.page.url()).not.toContain('code=')

  // A login by phone number wouldn't tell WeChat's name for the payer: it is asked for alone.
  await visitor.page.evaluate(() => localStorage.removeItem('wechat_openid'))
  await visitor.top.getByRole('button', { name: '微信支付' }).click()
  await expect.poll(() => visitor.stored('wechat_openid').catch(() => undefined)).toBe('openid-laoli')
  await expect(visitor.top.getByRole('button', { name: '微信支付' })).toHaveText('微信支付 ¥23.50')
  wechat.close()
})
