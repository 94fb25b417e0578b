/** What meets people when the app starts. */
import { runCommand } from '../server/core/commands'
import { consents, members } from '../server/identity/accounts/tables'
import { offerRelease } from '../server/identity/app/releases'
import { expect, type Phone, test } from './phone'

const dialog = (phone: Phone, name: string) => phone.top.getByRole('dialog', { name })

test.describe('a newcomer', () => {
  test.use({ newcomer: true })

  test('accepts the privacy terms once', async ({ phone }) => {
    await phone.page.clock.install()
    await phone.open()
    await dialog(phone, '欢迎使用Vorlane').getByRole('button', { name: '同意并使用' }).click()
    await expect(dialog(phone, '欢迎使用Vorlane')).toBeHidden()
    await expect.poll(() => phone.backend.store.all(consents).map(({ type }) => type)).toEqual(['privacy_policy', 'user_policy'])
    await phone.page.reload()
    await phone.top.waitFor()
    await phone.page.clock.fastForward(1000)
    await expect(dialog(phone, '欢迎使用Vorlane')).toBeHidden()
  })

  test('looks around as the same guest each time', async ({ phone }) => {
    await phone.open()
    for (const _ of [1, 2]) {
      await phone.top.getByRole('button', { name: '游客模式浏览' }).click()
      await dialog(phone, '游客模式').getByRole('button', { name: '知道了' }).click()
      expect(await phone.stored('memberToken')).toBeTruthy()
      await phone.page.reload()
    }
    expect(phone.backend.store.count(members, { nickname: '游客' })).toBe(1)
  })

  test('who is logged in stays so when they choose the guest mode', async ({ phone }) => {
    await phone.login('member')
    await phone.open()
    const token = await phone.stored('memberToken')
    const asked: string[] = []
    phone.page.on('request', request => asked.push(request.url()))
    await phone.top.getByRole('button', { name: '游客模式浏览' }).click()
    await expect(dialog(phone, '欢迎使用Vorlane')).toBeHidden()
    expect(asked.filter(url => /api.*login/.test(url))).toEqual([])
    expect(await phone.stored('memberToken')).toBe(token)
  })
})

test('after a restore, a login whose id is another person’s ends, and a new one is asked for over the page', async ({ phone }) => {
  await phone.login('member')
  await phone.login('partner')
  phone.backend.store.change(members, 1, { createdAt: new Date().toISOString() })
  await phone.open('/pages/my/my-order')
  await dialog(phone, '请先登录').getByRole('button', { name: '去登录' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/login/login')
  expect(await phone.stored('memberToken')).toBeUndefined()
  expect(await phone.stored('partnerToken')).toBeTruthy()
  await phone.top.getByRole('checkbox').check()
  await phone.top.getByRole('button', { name: '微信接入' }).click()
  await phone.page.getByRole('button', { name: '以示例居民登录' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/my-order')
})

test('a login that has ended while the app was closed is asked for at its start, the counter’s first', async ({ phone }) => {
  const { tokens } = phone.backend
  for (const kind of ['member', 'merchant'] as const) {
    await phone.store(`${kind}Token`, tokens.issue({ kind, id: 1 }, 60))
    await phone.login(kind)
  }
  await phone.open()
  await expect(phone.toast('登录已过期，请重新登录')).toBeVisible()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/login')
  expect(await phone.stored('memberToken')).toBeUndefined()
})

test('whoever opens a workspace by its address is led to its login, and back', async ({ phone }) => {
  await phone.open('/pages/merchant/staff-verify')
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/staff-login')
  await phone.top.getByLabel('手机号').fill('13800000003')
  await phone.top.getByLabel('密码').fill('vorlane123')
  await phone.top.getByRole('button', { name: '登录', exact: true }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/staff-verify')
  await expect(phone.top.getByText('请先登录员工账号')).toBeHidden()
})

test('an invitation to a shop’s cards opens them for a member, and waits for a login otherwise', async ({ phone }) => {
  await phone.open('/pages/chat/chat?scene=abc%2C15')
  await expect.poll(() => phone.stored('scan_business_id')).toBe('15')
  expect(await phone.stored('scan_invite_code')).toBe('abc')

  await phone.login('member')
  await phone.page.reload()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/my/card-shop')
  expect(phone.page.url()).toContain('business_id=15&invite_code=abc')
})

test('the region comes from the position; another is found by its name and stays', async ({ phone }) => {
  await phone.page.context().grantPermissions(['geolocation'])
  await phone.page.context().setGeolocation({ latitude: 29.7205, longitude: 113.8945 })
  await phone.login('member')
  await phone.open()
  const region = phone.top.getByRole('button', { name: '切换地区' })
  await expect(region).toContainText('赤壁市')
  await expect.poll(() => phone.backend.store.find(members, 1)?.lastPlace?.latitude).toBeCloseTo(29.72, 1)

  await region.click()
  const picker = dialog(phone, '选择区域')
  await picker.getByRole('option', { name: '广东省' }).click()
  await picker.getByRole('option', { name: '广州市' }).click()
  await picker.getByRole('searchbox').fill('洪山')
  await picker.getByRole('button', { name: '进入 湖北省 武汉市 洪山区' }).click()
  await expect(region).toContainText('洪山区')
  expect(JSON.parse(await phone.stored('currentRegion'))).toMatchObject({ province: '湖北省', city_code: '420100', region_code: '420111' })
})

test('a picked city empties what was chosen below it', async ({ phone }) => {
  await phone.open()
  await phone.top.getByRole('button', { name: '切换地区' }).click()
  const picker = dialog(phone, '选择区域')
  for (const name of ['湖北省', '武汉市', '江岸区', '咸宁市']) await picker.getByRole('option', { name }).click()
  await expect(picker.getByRole('button', { name: '确认选择' })).toBeHidden()
  await picker.getByRole('option', { name: '嘉鱼县' }).click()
  await picker.getByRole('button', { name: '确认选择' }).click()
  await expect(phone.top.getByRole('button', { name: '切换地区' })).toContainText('嘉鱼县')
})

test('a genuine update is installed; one that was altered is not', async ({ phone }) => {
  offerRelease(phone.backend, '9.1')
  const { release } = phone.backend.settings
  const { digest } = release!
  release!.digest = digest!.replace(/^./, first => first === '0' ? '1' : '0')
  await phone.open()
  await phone.top.getByRole('button', { name: '立即更新' }).click()
  await expect(phone.toast('下载失败，请重试')).toBeVisible()

  release!.digest = digest
  await phone.page.reload()
  await phone.top.getByRole('button', { name: '立即更新' }).click()
  const reloaded = phone.page.waitForEvent('load')
  await phone.page.getByRole('button', { name: '安装成功' }).click()
  await expect(phone.toast('更新完成，重启生效')).toBeVisible()
  const asked = phone.page.waitForResponse('**/check-version?*')
  await reloaded
  expect(await (await asked).json()).toMatchObject({ data: { needUpdate: false } })
})

test('a forced update can’t be put off, and ends once it is installed', async ({ phone }) => {
  offerRelease(phone.backend, '9.2', { forced: true, kind: 'apk' })
  await phone.open()
  await expect(phone.top.getByRole('button', { name: '必须更新' })).toBeVisible()
  await expect(phone.top.getByRole('button', { name: /稍后再说|关闭/ })).toHaveCount(0)
  await phone.page.mouse.click(10, 10)
  await phone.top.getByRole('button', { name: '必须更新' }).click()
  await phone.page.getByRole('button', { name: '安装', exact: true }).click()
  const asked = await phone.page.waitForResponse('**/check-version?*')
  expect(await asked.json()).toMatchObject({ data: { needUpdate: false } })
})

test('a merchant logs in from the chat, and the phone’s resident stays who they are', async ({ phone }) => {
  await phone.login('member')
  await phone.open()
  const resident = await phone.stored('memberToken')
  await phone.top.getByRole('button', { name: '商户中心' }).click()
  const login = dialog(phone, '商户登录')
  const submit = login.getByRole('button', { name: '登录', exact: true })
  await login.getByLabel('商户账号').fill('anjiacha')
  await submit.click()
  await expect(phone.toast('请填写完整信息')).toBeVisible()
  await login.getByLabel('密码').fill('vorlane12')
  await submit.click()
  await expect(phone.toast('账号或密码错误')).toBeVisible()
  await login.getByLabel('密码').fill('vorlane123')
  await submit.click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/merchant/ai-manager')
  const merchant = atob((await phone.stored('merchantToken')).slice('B64:'.length))
  expect(phone.backend.tokens.read(merchant)).toMatchObject({ kind: 'merchant', id: 1 })
  expect(await phone.stored('memberToken')).toBe(resident)
})

test('a member sees at once that something has come for them', async ({ phone }) => {
  await phone.login('member', 3)
  await phone.open()
  await expect.poll(() => phone.backend.sockets.toMember(3, 'anybody there?', {})).toBe(1)
  runCommand(phone.backend, ['notice', 'anjiacha', '周六', '晚一个小时开门'])
  await expect(phone.top.getByRole('button', { name: '消息' })).toHaveText('2')
})
