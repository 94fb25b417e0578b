import { expect, test } from './phone'

test('privacy switches last, and clearing keeps logins and switches', async ({ phone }) => {
  await phone.login('member')
  await phone.store('__behavior_cache__', [{ event_type: 'search' }, { event_type: 'search' }])
  await phone.open('/pages/settings/index')
  await expect(phone.top).toContainText('2条待上报数据')

  await phone.top.getByRole('switch', { name: '行为数据采集' }).uncheck()
  await expect(phone.toast('已关闭行为数据采集')).toBeVisible()
  await expect(phone.top).toContainText('无缓存数据')

  await expect.poll(() => phone.stored('__app_session_id__')).toBeTruthy()
  await phone.top.getByRole('button', { name: '清除本地缓存' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  expect(await phone.stored('__app_session_id__')).toBeTruthy()
  await phone.top.getByRole('button', { name: '清除本地缓存' }).click()
  await phone.top.getByRole('button', { name: '确认清除' }).click()
  await expect(phone.toast('缓存已清除')).toBeVisible()
  expect(await phone.stored('__device_id__')).toBeUndefined()
  expect(await phone.stored('memberToken')).toBeTruthy()

  await phone.page.reload()
  await expect(phone.top.getByRole('switch', { name: '行为数据采集' })).not.toBeChecked()
  await expect(phone.top.getByRole('switch', { name: '个性化推荐' })).toBeChecked()
})

test('who switches everything off is neither watched nor followed, and offered what everybody is', async ({ phone }) => {
  const { page } = phone
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 29.8476, longitude: 114.3199 })
  await page.clock.install()
  await phone.login('member')
  await phone.open('/pages/settings/index')
  for (const name of ['个性化推荐', '行为数据采集', '消息推送']) await phone.top.getByRole('switch', { name }).uncheck()

  const told: string[] = []
  const isPersonalized = new Set<string | undefined>()
  page.on('request', request => {
    if (/behavior\/(?:track|heartbeat)|feedback|record-expose|lucky-bag/.test(request.url())) told.push(request.url())
    if (request.url().includes('recommend-engine/list')) isPersonalized.add(request.headers().personalized)
  })
  for (const route of ['square-coupon/index', 'mall/business-detail?id=1', 'chat/chat']) {
    await phone.open(`/pages/${route}`)
    await expect(phone.top).toContainText(/安家茶|Vorlane/)
    await page.clock.runFor(130_000)
  }
  expect(told).toEqual([])
  expect([...isPersonalized]).toEqual(['no'])
})

test('the theme changes at once; only the light one has a large font', async ({ phone }) => {
  await phone.open('/pages/settings/theme')
  const html = phone.page.locator('html')
  const largeFont = phone.top.getByRole('switch', { name: '大字版' })
  await expect(html).toHaveClass('theme-cyber')
  await expect(largeFont).toBeDisabled()

  await phone.top.getByRole('button', { name: '简约明亮' }).click()
  await largeFont.check()
  await expect(html).toHaveClass('theme-clean font-large')
  await phone.top.getByRole('button', { name: '赛博朋克' }).click()
  await expect(html).toHaveClass('theme-cyber')
  expect(await phone.stored('font_size_mode')).toBe('large')

  await phone.top.getByRole('button', { name: '恢复默认设置' }).click()
  await phone.top.getByRole('button', { name: '确认' }).click()
  await expect(phone.toast('已恢复默认')).toBeVisible()
  expect(await phone.stored('font_size_mode')).toBe('normal')
})
