/** What the shared pieces do on every page that uses them. */
import type { Locator } from '@playwright/test'
import { expect, type Phone, test } from './phone'

const button = (phone: Phone, name: string | RegExp) => phone.top.getByRole('button', { name })

/** Whether a finger in the middle of the element meets it, and not what lies over it. */
const isOpenToSight = (element: Locator) => element.evaluate(found => {
  const { x, y, width, height } = found.getBoundingClientRect()
  return found.contains(document.elementFromPoint(x + width / 2, y + height / 2))
})

test('what is typed stands above the bar at the bottom, however small the keyboard leaves the page', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/shop-settings')
  const lines = phone.top.locator('main').locator('input, textarea')
  await lines.first().waitFor()
  await phone.page.setViewportSize({ width: 390, height: 440 })
  for (const line of await lines.all()) {
    await line.focus()
    await expect.poll(() => isOpenToSight(line)).toBe(true)
  }
})

test('a field that is missing is led to: a line takes the cursor, anything else is marked until it is touched', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/payment/apply')
  const name = phone.top.getByLabel('店铺名称')
  const address = phone.top.getByLabel('店铺地址')
  await phone.top.getByLabel('联系电话').fill('07155550101')
  await name.fill('')
  await button(phone, '下一步').click()
  await expect(phone.toast('请输入店铺名称')).toBeVisible()
  await expect(name).toBeFocused()
  await expect(name).toBeInViewport()
  await phone.page.keyboard.type('安家茶')
  await button(phone, '下一步').click()
  await expect(address).toBeFocused()
  await phone.page.keyboard.type('书台街8号')
  await button(phone, '下一步').click()
  await expect(phone.toast('请上传门店门头照')).toBeVisible()
  await expect(phone.top.locator('[data-missing]')).toContainText('门店门头照')
  await expect(phone.top.locator('[data-missing]')).toBeInViewport()
})

test('a sum that isn’t known yet is no zero; a lost one says so, and comes by a tap', async ({ phone }) => {
  await phone.login('member')
  let answer = () => {}
  const asked = new Promise<void>(resolve => { answer = resolve })
  await phone.page.route('**/api/member/summary*', route => asked.then(() => route.abort()))
  await phone.open('/pages/my/balance-detail')
  const balance = phone.top.locator('section').filter({ hasText: '当前余额' })
  await expect(balance.getByRole('img', { name: '加载中' }).first()).toBeVisible()
  await expect(balance).not.toContainText('0.00')
  answer()
  await expect(balance).toContainText('--')
  await phone.page.unroute('**/api/member/summary*')
  await balance.getByRole('button', { name: /点击重试/ }).click()
  await expect(balance).toContainText(/¥[1-9]\d*\.\d\d/)
})

test('choices that got lost are there once the network returns', async ({ phone }) => {
  const lost = '**/api/quorvex-business/categories*'
  await phone.page.route(lost, route => route.abort())
  await phone.open('/pages/merchant/apply')
  const categories = phone.top.getByRole('radiogroup', { name: '经营类目' })
  await expect(categories).toBeAttached()
  await expect(categories.getByRole('radio')).toHaveCount(0)
  await phone.page.unroute(lost)
  await phone.page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(categories.getByRole('radio', { name: '奶茶咖啡' })).toBeVisible()
})

test('a dialog takes the keyboard in, keeps it and gives it back; Escape does what the back key does', async ({ phone }) => {
  await phone.login('merchant')
  await phone.open('/pages/merchant/product-category')
  const { keyboard } = phone.page
  const opener = button(phone, '从模板创建')
  const dialog = phone.top.getByRole('dialog')
  await opener.focus()
  await keyboard.press('Enter')
  await expect(dialog).toBeFocused()
  await keyboard.press('Shift+Tab')
  await expect(opener).not.toBeFocused()
  await keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(opener).toBeFocused()
})

test('what was tapped shows that it is busy until the answer comes, also after a question', async ({ phone }) => {
  await phone.login('member')
  let answer = () => {}
  const asked = new Promise<void>(resolve => { answer = resolve })
  await phone.page.route('**/merchant-member/unjoin*', route => asked.then(() => route.abort()))
  await phone.open('/pages/my/my-memberships')
  const leave = button(phone, '退会').first()
  await leave.click()
  await button(phone, '确认退会').click()
  await expect(leave).toHaveAttribute('aria-busy', 'true')
  await expect(leave).not.toHaveCSS('opacity', '1')
  answer()
  await expect(leave).not.toHaveAttribute('aria-busy')
})

test.describe('while things move', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  test('a time is taken from a wheel that still glides', async ({ phone }) => {
    await phone.login('member')
    await phone.open('/pages/mall/booking?business_id=1&business_type=2&dinein_time=2030-01-01%2018:30')
    await button(phone, '选择时间').click()
    const { x, y } = (await phone.top.getByText('30分').boundingBox())!
    await phone.touch([0, 50, 100, 150, 200].map(far => ({ x: x - 100, y: y - far })))
    await button(phone, '确定').tap()
    await expect(button(phone, '选择时间')).toContainText('23:30')
  })
})
