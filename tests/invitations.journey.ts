/** People who bring others: their codes lead any camera to where the invitation is kept, and each counts once. */
import { members } from '../server/identity/accounts/tables'
import { promotions } from '../server/loyalty/invites/tables'
import { membership } from '../server/loyalty/members/membership'
import { codeIn } from './codes'
import { expect, type Phone, test } from './phone'

async function logIn(phone: Phone) {
  await phone.top.getByRole('checkbox').check()
  await phone.top.getByRole('button', { name: '微信接入' }).click()
  await phone.page.getByRole('button', { name: '以这台手机的新居民登录' }).click()
}

const newcomer = ({ backend }: Phone) => backend.store.first(members, {}, '-id')!

test('a shop’s staff member brings a newcomer, who logs in on the way and leaves again', async ({ phone }) => {
  const { store, url } = phone.backend
  await phone.page.goto(`${url}/staff/BS_A1C0DE`)
  await expect(phone.top.getByText('小桃 邀请您成为会员')).toBeVisible()
  await phone.top.getByRole('button', { name: '立即加入' }).click()
  await phone.top.getByRole('button', { name: '去登录' }).click()
  await logIn(phone)
  await phone.top.getByRole('button', { name: '立即加入' }).click()
  await expect(phone.top.getByText('加入成功！')).toBeVisible()
  const { id } = newcomer(phone)
  expect(store.all(promotions, { memberId: id })).toMatchObject([{ shopId: 1, staffId: 1, isNew: true }])

  await phone.open('/pages/my/my-memberships')
  await phone.top.getByRole('button', { name: '退会' }).click()
  await phone.top.getByRole('button', { name: '确认退会' }).click()
  await expect(phone.top.getByText('暂无入会商家')).toBeVisible()
  expect(membership(store, 1, id)).toBeUndefined()
})

test('the poster’s code really scans; whoever opens it is bound to the inviter once they have logged in', async ({ phone }) => {
  const { store } = phone.backend
  await phone.login('member', 2)
  await phone.open('/pages/my/invite')
  await expect(phone.top.getByLabel('V000002')).toBeVisible()
  await phone.page.waitForLoadState('networkidle')
  await phone.top.getByRole('button', { name: '生成推广海报' }).click()
  const canvas = phone.top.getByRole('img', { name: '推广海报' })
  await expect(phone.top.getByRole('button', { name: '保存到相册' })).toBeEnabled()
  const shades = await canvas.evaluate((canvas: HTMLCanvasElement) => {
    const size = canvas.width / 2
    const { data } = canvas.getContext('2d')!.getImageData(size / 2, canvas.height * 0.52 - size / 2, size, size)
    return Array.from({ length: size * size }, (_, pixel) => data[pixel * 4])
  })
  const link = (await codeIn(shades))!

  const context = await phone.page.context().browser()!.newContext({ viewport: { width: 390, height: 844 } })
  const other = Object.assign(Object.create(Object.getPrototypeOf(phone)), phone, { page: await context.newPage() }) as Phone
  await other.agree()
  await other.page.goto(link)
  await expect.poll(() => other.stored('pending_invite_code')).toBe('V000002')
  await other.open('/pages/login/login')
  await logIn(other)
  await expect.poll(() => newcomer(phone).inviterId).toBe(2)
  await expect.poll(() => other.stored('pending_invite_code')).toBeUndefined()
  await context.close()

  await phone.open('/pages/my/invite')
  await expect(phone.top.getByRole('article')).toContainText([newcomer(phone).nickname])
  expect(store.count(members, { inviterId: 2 })).toBe(1)
})

test('the code on a shop’s counter leads into its club from the app’s scanner', async ({ phone }) => {
  await phone.login('merchant')
  await phone.login('member', 2)
  await phone.open('/pages/merchant/member-promo')
  await expect(phone.top.getByRole('img', { name: '会员入会码' })).toBeVisible()
  const link = await phone.top.getByText(/join-preview/).innerText()

  await phone.open('/pages/scan/smart-scan')
  const scanner = phone.page.getByRole('dialog', { name: '扫一扫' })
  await scanner.getByLabel('码上的文字').fill(link)
  await scanner.getByRole('button', { name: '确定' }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/member/join-preview')
  await phone.top.getByRole('button', { name: '免费加入会员' }).click()
  await expect(phone.toast('请先同意协议')).toBeVisible()
  await phone.top.getByRole('checkbox').click()
  await phone.top.getByRole('button', { name: '免费加入会员' }).click()
  await expect(phone.toast('加入成功')).toBeVisible()
  expect(membership(phone.backend.store, 1, 2)).toBeDefined()
})
