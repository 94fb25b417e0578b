/** A person's own place: what they have, who they are, and what they did elsewhere. */
import { members } from '../server/identity/accounts/tables'
import { claims } from '../server/promotion/coupons/tables'
import { codeIn } from './codes'
import { expect, type Phone, test } from './phone'

async function loginAs(phone: Phone, way: string, account: string, kind?: string) {
  await phone.top.getByRole('button', { name: way }).click()
  const dialog = phone.top.getByRole('dialog')
  if (kind) await dialog.getByRole('tab', { name: kind }).click()
  await dialog.getByRole('textbox').first().fill(account)
  await dialog.getByLabel('密码').fill('vorlane123')
  await dialog.getByRole('button', { name: '登录' }).click()
}

test('each identity has its own way in and out, beside the others', async ({ phone }) => {
  await phone.login('member')
  await phone.open('/pages/my/my')
  await expect(phone.top.getByText('ID: 1')).toBeVisible()
  const ways: [way: string, account: string, center: string, kind?: string][] = [
    ['合伙人登录', '13800000004', 'pages/partner/dashboard'],
    ['员工登录', '13800000003', 'pages/merchant/staff-dashboard', '商家员工'],
    ['商户登录', 'anjiacha', 'pages/merchant/ai-manager'],
  ]
  for (const [way, account, center, kind] of ways) {
    await loginAs(phone, way, account, kind)
    await expect(phone.top).toHaveAttribute('data-page', center)
    await phone.open('/pages/my/my')
  }
  await expect(phone.top.getByText('ID: 1')).toBeVisible()

  await phone.top.getByRole('button', { name: '退出员工中心' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.top.getByRole('button', { name: '员工登录' })).toBeVisible()
  expect(await phone.stored('staffToken')).toBeUndefined()
  expect(await phone.stored('merchantToken')).toBeDefined()
  await phone.top.getByRole('button', { name: '退出微信登录' }).click()
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.top.getByText('点击登录')).toBeVisible()
  await expect(phone.top.getByText('商户中心')).toBeHidden()
})

test('a resident changes their name, binds their number by its code, and finds both where they were', async ({ phone }) => {
  const { store } = phone.backend
  const { id } = store.add(members, { nickname: '新来的', openid: 'newcomer' })
  await phone.login('member', id)
  await phone.open('/pages/my/member-profile')
  await phone.top.getByRole('button', { name: '新来的' }).click()
  await phone.top.getByRole('dialog').getByRole('textbox').fill('桥头老王')
  await phone.top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(phone.top.getByRole('button', { name: '桥头老王' })).toBeVisible()

  await phone.top.getByRole('button', { name: '未绑定手机' }).click()
  await phone.top.getByLabel('手机号').fill('13900007777')
  await phone.top.getByRole('button', { name: '获取验证码' }).click()
  await expect(phone.toast('验证码已发送')).toBeVisible()
  await phone.page.getByRole('button', { name: '填入验证码' }).click()
  await phone.top.getByRole('button', { name: '确认绑定' }).click()
  await expect(phone.top.getByText('139****7777')).toBeVisible()
  expect(store.find(members, id)).toMatchObject({ nickname: '桥头老王', phone: '13900007777' })
})

test('a coupon’s code is what the merchant scans, and is spent here once they have', async ({ phone }) => {
  const { store } = phone.backend
  const claim = store.first(claims, { memberId: 1, couponId: 11 })!
  await phone.login('member')
  await phone.open('/pages/my/my')
  await phone.top.getByRole('button', { name: /^\d+ ?券$/ }).click()
  await phone.top.getByRole('button', { name: '新客剪发券' }).click()
  const code = phone.top.getByRole('dialog').getByRole('img', { name: '二维码' })
  await expect(code).toBeVisible()
  const pixels = await code.evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: 300, height: 300 })
    const pen = canvas.getContext('2d')!
    pen.drawImage(image, 0, 0, 300, 300)
    return [...pen.getImageData(0, 0, 300, 300).data].filter((_, at) => at % 4 === 0)
  })
  expect(await codeIn(pixels)).toBe(`COUPON:${claim.code}`)

  store.change(claims, claim.id, { usedAt: new Date().toISOString() })
  await phone.page.goBack()
  await phone.top.getByRole('tab', { name: '已使用' }).click()
  await expect(phone.top.getByRole('button', { name: '新客剪发券' })).toBeVisible()
})
