/** A resident logs in with WeChat and goes on where they wanted to. */
import { expect, type Phone, test } from './phone'

test.use({ newcomer: true })

async function logIn(phone: Phone, outcome: string) {
  await phone.top.getByRole('checkbox').check()
  await phone.top.getByRole('button', { name: '微信接入' }).click()
  await phone.page.getByRole('button', { name: outcome }).click()
}

test('nothing is sent without consent; after a login the page that asked for it opens', async ({ phone }) => {
  await phone.store('scan_business_id', '15')
  await phone.open(`/pages/login/login?redirect=${encodeURIComponent('/pages/payment/records?from=a%26b')}`)
  await phone.top.getByRole('button', { name: '请先同意协议' }).click()
  await expect(phone.toast('请先同意隐私政策和用户协议')).toBeVisible()

  await logIn(phone, '取消登录')
  await expect(phone.toast('接入失败：已取消微信登录')).toBeVisible()
  expect(await phone.stored('memberToken')).toBeUndefined()

  await logIn(phone, '以示例居民登录')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/payment/records')
  expect(phone.page.url()).toContain('from=a%26b')
  expect(await phone.stored('mid')).toBe(1)
  expect(await phone.stored('has_agreed_privacy')).toBe(true)
  expect(await phone.stored('scan_business_id')).toBeUndefined()
})

test('a scanned shop’s cards open after the login; the phone’s own resident stays the same', async ({ phone }) => {
  await phone.store('scan_business_id', '15')
  await phone.open('/pages/login/login?redirect=%E0%A4%A')
  await logIn(phone, '以这台手机的新居民登录')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/card-shop')
  expect(phone.page.url()).toContain('business_id=15&invite_code=')
  const first = await phone.stored('mid')

  await phone.open('/pages/login/login?redirect=https%3A%2F%2Felsewhere.example')
  await logIn(phone, '以这台手机的新居民登录')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
  expect(await phone.stored('mid')).toBe(first)
})

for (const [reply, told] of [
  [{ status: 0, message: '账号已停用' }, '账号已停用'],
  [{ status: 1, nickname: '小安' }, '登录失败：未获取token'],
] as const) {
  test(`a login that ends with "${told}" stores nothing`, async ({ phone }) => {
    await phone.page.route('**/api/auth/app-login', route => route.fulfill({ json: reply }))
    await phone.open('/pages/login/login')
    await logIn(phone, '以示例居民登录')
    await expect(phone.toast(told)).toBeVisible()
    expect(await phone.stored('memberToken')).toBeUndefined()
    expect(await phone.stored('mid')).toBeUndefined()
  })
}

test('a login that ends under a page is asked for once: by the page, where it asks itself', async ({ phone }) => {
  await phone.agree()
  await phone.login('member')
  await phone.open('/pages/brain/index')
  const like = phone.top.getByRole('button', { name: /^点赞/ }).first()
  await like.waitFor()
  await phone.page.evaluate(token => localStorage.setItem('memberToken', JSON.stringify({ value: token })), `x.${btoa(JSON.stringify({ exp: 1 }))}.x`)
  // Somebody who taps on before the app has asked: a busy machine would come too late.
  const join = phone.top.getByRole('button', { name: '入会', exact: true }).first()
  await like.evaluate((like: HTMLElement) => like.click())
  await join.evaluate((join: HTMLElement) => join.click())
  const question = phone.page.getByRole('dialog', { name: '请先登录' })
  await expect(question).toBeVisible()
  // As long as the app waits before it opens the login itself.
  await phone.page.waitForTimeout(2500)
  await expect(phone.top).toHaveAttribute('data-page', 'pages/brain/index')
  await question.getByRole('button', { name: '去登录' }).click()
  await logIn(phone, '以示例居民登录')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/brain/index')
  await expect(question).toBeHidden()
})
