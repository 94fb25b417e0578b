import { expect, test } from './phone'

const pageAt = (address: string) => `/pages/webview/webview?url=${encodeURIComponent(address)}`

test('a trusted site opens inside the app', async ({ phone }) => {
  await phone.page.route('https://mp.open.weixin.qq.com/**', route => route.fulfill({ contentType: 'text/html', body: '<h1>Hello</h1>' }))
  await phone.open(pageAt('https://mp.open.weixin.qq.com:443/one?a=1#b'))
  await expect(phone.top.frameLocator('iframe').getByRole('heading', { name: 'Hello' })).toBeVisible()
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
    await expect(phone.page.getByText(reason)).toBeVisible()
    await expect(phone.top.locator('iframe')).toHaveCount(0)
  }
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
})
