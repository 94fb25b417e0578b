/** Somebody who sees nothing: everything is found by its role and name, done by the keyboard, and its outcome is heard. */
import type { Locator } from '@playwright/test'
import { expect, type Phone, test } from './phone'

/** What a screen reader says by itself. */
const hears = ({ page }: Phone, text: string | RegExp) => expect(page.getByRole('status').filter({ hasText: text })).not.toHaveCount(0)

/** A button that orders at once takes the keyboard only when its page can have been read. */
async function press(button: Locator) {
  await expect(async () => {
    await button.focus()
    await expect(button).toBeFocused({ timeout: 100 })
  }).toPass()
  await button.press('Enter')
}

test('asks, orders and pays, and each outcome is announced', async ({ phone }) => {
  const { page } = phone
  const button = (name: string | RegExp) => page.getByRole('button', { name }).first()
  await phone.login('member')
  await phone.open()
  await page.getByRole('textbox', { name: '输入指令' }).fill('青禾生活杂货在哪里')
  await page.keyboard.press('Enter')
  await hears(phone, /长安大道52号/)

  const shop = button(/青禾生活杂货.*进店看看/)
  await press(shop)
  await hears(phone, '商家详情')
  await expect(page.getByRole('heading', { name: '青禾生活杂货' })).toBeFocused()
  await page.goBack()
  await expect(shop).toBeFocused()
  await press(shop)

  await press(button(/当日时蔬篮/))
  await expect(page.getByRole('heading', { name: '当日时蔬篮' })).toBeFocused()
  await press(button('加入购物车'))
  await press(button('确认预订'))
  await expect(page.getByRole('heading', { name: '预订成功' })).toBeFocused()
  await hears(phone, '预约成功')

  await phone.open('/pages/payment/pay?business_id=1')
  await page.getByRole('textbox', { name: '支付金额' }).fill('12块5')
  await press(button('微信支付 ¥12.50'))
  await expect(page.getByRole('dialog')).toBeFocused()
  await press(button('支付 ¥12.50'))
  await expect(page.getByRole('heading', { name: '支付成功' }).last()).toBeFocused()
  await hears(phone, '支付成功')
})
