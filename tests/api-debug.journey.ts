/*
 * Drives the developer's page that compares two backends. One test takes the second backend from
 * unreachable to answering to failing and follows the page's counts; the other checks which local
 * addresses the page accepts.
 */
import { differences } from '../server/identity/app/tables'
import { startBackend } from '../server/runtime/backend'
import { expect, test } from './phone'

test('a developer compares two running backends', async ({ phone }) => {
  // The built app looks for the second one at its own port; here it runs at any.
  const second = await startBackend({ port: 0, secret: 'journey' })
  // Both are read by the route below at each request: calls to the second backend wait until
  // `start` is called, and fail once `secondIsUp` is false.
  let secondIsUp = true
  let start = () => {}
  const started = new Promise<void>(resolve => { start = resolve })
  await phone.page.route('http://127.0.0.1:8091/**', async route => {
    await started
    await (secondIsUp ? route.continue({ url: route.request().url().replace('http://127.0.0.1:8091', second.url) }) : route.abort())
  })

  await phone.open('/pages/dev/api-debug')
  await expect(phone.top.getByText('对比统计')).toHaveCount(0)
  await phone.top.getByRole('button', { name: '双端' }).click()
  await expect(phone.toast('已切换到双端模式')).toBeVisible()
  await expect(phone.top).toContainText('暂无对比记录')
  // Held until here, so that no comparison could be finished while the page was expected to show
  // none.
  start()

  await phone.page.reload()
  await expect(phone.top.getByRole('button', { name: '✅ POST /api/behavior/app-open' })).toBeVisible()
  await expect(phone.top.getByText('100%')).toBeVisible()

  secondIsUp = false
  await phone.page.reload()
  await phone.top.getByRole('button', { name: '❌' }).first().click()
  await expect(phone.top).toContainText('本地错误: 网络错误')
  // The store is read directly, without the waiting that locators do, and the record may arrive
  // after the page shows the failure.
  await expect.poll(() => phone.backend.store.count(differences)).toBeGreaterThan(0)

  await phone.top.getByRole('button', { name: '清空' }).click()
  await expect(phone.top.getByText('0%')).toBeVisible()
  await second.close()
})

test('the local address is checked before it is saved', async ({ phone }) => {
  await phone.store('api_mode', 'local')
  await phone.open('/pages/dev/api-debug')
  const address = phone.top.getByLabel('本地 API 地址')
  const save = phone.top.getByRole('button', { name: '保存' })
  // A blank counts as empty, the scheme must be in small letters, and a scheme without a host is
  // refused too.
  for (const [text, answer] of [[' ', '请输入地址'], ['HTTP://a', '地址需以http://或https://开头'], ['http://', '地址需以http://或https://开头']]) {
    await address.fill(text)
    await save.click()
    await expect(phone.toast(answer)).toBeVisible()
  }
  await address.fill(' http://a ')
  // Looked at once, because the next request drops it.
  const saved = await save.evaluate((button: HTMLElement) => {
    button.click()
    return localStorage.getItem('local_api_url')
  })
  expect(JSON.parse(saved!)).toEqual({ value: 'http://a' })
  await expect(phone.toast('本地地址已保存')).toBeVisible()
})
