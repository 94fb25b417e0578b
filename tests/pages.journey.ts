/** How pages open, stay alive and close. */
import { expect, test } from './phone'

test('pages below stay alive with their state and scroll; back leads through them', async ({ phone }) => {
  await phone.open()
  await phone.top.getByRole('button', { name: '设置' }).click()
  await expect(phone.top.getByRole('heading', { name: '设置', exact: true })).toBeVisible()
  const scroller = phone.page.locator('[data-page="pages/settings/index"] .page-scroll')
  await scroller.evaluate(element => { element.scrollTop = 60 })

  await phone.page.evaluate(() => { location.hash = '/pages/nowhere/else' })
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/index')
  expect(await scroller.evaluate(element => element.scrollTop)).toBe(60)

  await phone.page.goBack()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})

test('a reload opens the page that was on top, and back still leads to the one below', async ({ phone }) => {
  await phone.open()
  await phone.top.getByRole('button', { name: '主题与显示' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/theme')
  await phone.page.reload()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/theme')
  await phone.top.getByRole('button', { name: '返回' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})

test('an address that names no page opens the entry page', async ({ phone }) => {
  await phone.open('/pages/nowhere/else')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})
