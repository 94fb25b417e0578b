import { announcements } from '../server/promotion/offers/tables'
import { expect, test } from './phone'

const pageAt = (address: string) => `/pages/webview/webview?url=${encodeURIComponent(address)}`

test('a trusted site opens inside the app, and where one went in it doesn\'t hold the way back', async ({ phone }) => {
  await phone.page.route('https://mp.open.weixin.qq.com/**', route => route.fulfill({
    contentType: 'text/html', body: `<h1>${new URL(route.request().url()).pathname}</h1><a href="/two">next</a>`,
  }))
  const url = pageAt('https://mp.open.weixin.qq.com:443/one?a=1#b')
  const { store } = phone.backend
  for (const { id } of store.all(announcements)) store.remove(announcements, id)
  store.add(announcements, { title: '公众平台', url })
  await phone.open()
  // The announcements move all the time.
  await phone.top.getByText('公众平台').dispatchEvent('click')
  const site = phone.top.frameLocator('iframe')
  await site.getByRole('link').click()
  await expect(site.getByRole('heading', { name: '/two' })).toBeVisible()

  await phone.top.getByRole('button', { name: '返回' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
  await expect(phone.page).toHaveURL(/chat\/chat$/)
})

test('any other address is refused with its reason, then the page closes', async ({ phone }) => {
  const refusals = [
    ['/pages/webview/webview', '缺少页面地址'],
    ['/pages/webview/webview?url=%E4%B8', '无效的网页地址'],
    [pageAt('https://'), '无效的网页地址'],
    [pageAt('HTTPS://open.weixin.qq.com'), '仅支持访问https网站'],
    [pageAt('https://notopen.weixin.qq.com'), '不支持访问该网站'],
    [pageAt('https://open.weixin.qq.com@evil.example/'), '不支持访问该网站'],
  ]
  for (const [url, reason] of refusals) {
    await phone.page.goto('about:blank')
    await phone.open(url)
    await expect(phone.toast(reason)).toBeVisible()
    await expect(phone.top.locator('iframe')).toHaveCount(0)
  }
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})
