import { expect, test } from './phone'

test('a contract is the one of the server, cleaned; where it has none, the app shows its own', async ({ phone }) => {
  await phone.open('/pages/settings/index')
  await phone.top.getByRole('button', { name: '商户入驻协议' }).click()
  await expect(phone.top.getByRole('heading', { name: '第十章 附则' })).toBeVisible()

  const asked: string[] = []
  let data: object | null = { title: '新版协议', content: '<p onclick="x()">第一条<a href="https://elsewhere.test">附件</a></p><img src="x" onerror="x()"><script>x()</script>' }
  await phone.page.route('**/api/contract/content/*', route => {
    asked.push(route.request().url())
    return data ? route.fulfill({ json: { status: 1, data } }) : route.abort()
  })
  const open = async (query: string) => {
    await phone.page.goto('about:blank')
    await phone.open(`/pages/privacy/policy${query}`)
  }

  await open('?type=dpa&version=9')
  await expect(phone.top.getByRole('heading', { name: '新版协议' })).toBeVisible()
  await expect.poll(() => phone.top.locator('.rich-text').innerHTML()).toBe('<p>第一条<a>附件</a></p><img src="x">')

  data = { title: '空的', content: '' }
  await open('?type=dpa')
  await expect(phone.top.getByRole('heading', { name: '第六条 期限' })).toBeVisible()
  data = null
  await open('?type=merchant_auth')
  await expect(phone.top.getByRole('heading', { name: '五、撤回授权' })).toBeVisible()

  asked.length = 0
  await open('?type=..%2Fcoupon%2Fmy-list')
  await expect(phone.top).toContainText('暂无协议内容')
  await open('')
  await expect(phone.top).toContainText('参数缺失，无法加载协议')
  expect(asked).toEqual([])
})

test('the privacy policy falls back to the older address, then says that it could not load', async ({ phone }) => {
  await phone.page.route('**/api/contract/content/*', route => route.fulfill({ json: { status: 0 } }))
  await phone.open('/pages/privacy/privacy-policy?type=agreement')
  await expect(phone.top).toContainText('欢迎使用Vorlane')
  await expect(phone.top.locator('.rich-text')).toHaveCount(0)

  await phone.page.route('**/api/auth/privacy-policy*', route => route.fulfill({ json: { status: 1, data: { content: '' } } }))
  await phone.page.goto('about:blank')
  await phone.open('/pages/privacy/privacy-policy')
  await expect(phone.top).toContainText('加载失败，请稍后重试')
})
