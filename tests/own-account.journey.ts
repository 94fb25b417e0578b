/** In a town without the sample everybody keeps their own account, on whatever phone they use. */
import type { Browser } from '@playwright/test'
import { addShop } from '../server/catalog/shops/changes'
import { smsCodes } from '../server/identity/phone-binding/tables'
import type { RunningBackend } from '../server/runtime/backend'
import { expect, Phone, test } from './phone'

// With no sample to draw on, the test adds the shop it needs by itself, and the login goes by
// phone number.
test.use({ sample: false })

const NUMBER = '13900001111'

/**
 * A new browser context shares no storage with the first phone, so what this phone shows of the
 * account has to come from the backend both are given.
 */
async function phoneWith(browser: Browser, backend: RunningBackend) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, reducedMotion: 'reduce' })
  const phone = new Phone(await context.newPage(), backend)
  await phone.agree()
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
  // No service for short messages: the operator tells it.
  await expect(panel.getByRole('status')).toContainText('请联系')
  // The code is read from the backend's table, and not before the status has shown that the
  // request was answered. Earlier there might be no row, and reading its code would throw.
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
  // The first tap led to the login, so the following is tapped for once more after coming back.
  await ways.getByRole('button', { name: '关注' }).click()
  await expect(ways.getByRole('button', { name: '已关注' })).toBeVisible()

  // With the first login's row gone, the lookup by number in logInByNumber finds the code made for
  // the second phone.
  phone.backend.store.remove(smsCodes, { phone: NUMBER })
  const other = await phoneWith(browser, phone.backend)
  await other.open('/pages/my/my-interaction')
  await logInByNumber(other)
  await expect(other.top.getByText('张姐牛肉面')).toBeVisible()
})
