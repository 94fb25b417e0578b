/** The town knows where people are: what is offered near them can be claimed, and a shop is equally far on every page. */
import gcoord from 'gcoord'
import { expect, type Phone, test } from './phone'

const riverside = { latitude: 29.8476, longitude: 114.3199 }
const station = { latitude: 29.8989, longitude: 114.3056 }
const nextCity = { latitude: 29.7205, longitude: 113.8945 }

/** Satellites speak of other degrees than the town's maps. */
async function stand(phone: Phone, { latitude, longitude }: typeof station) {
  const [east, north] = gcoord.transform([longitude, latitude], gcoord.GCJ02, gcoord.WGS84)
  await phone.page.context().grantPermissions(['geolocation'])
  await phone.page.context().setGeolocation({ latitude: north, longitude: east })
}

/** The top bar names the district once the phone was found. */
async function open(phone: Phone) {
  await phone.open()
  await expect(phone.top.getByRole('button', { name: '切换地区' })).toContainText('咸安区')
}

/** 696 m from the shop that gives it. */
async function askForTeaPacket(phone: Phone) {
  await phone.open('/pages/square-coupon/index')
  const packet = phone.top.getByRole('article').filter({ hasText: '奶茶红包' })
  await expect(packet).toContainText('696m')
  await packet.getByRole('button').click()
  await claim(phone)
}

const claim = (phone: Phone) => phone.top.getByRole('dialog', { name: '优惠券详情' }).getByRole('button', { name: '立即领取' }).click()

async function claimTeaPacket(phone: Phone) {
  await askForTeaPacket(phone)
  await expect(phone.toast('红包2元已入账')).toBeVisible()
}

async function logInAsNewcomer(phone: Phone) {
  await phone.top.getByRole('checkbox').check()
  await phone.top.getByRole('button', { name: '微信接入' }).click()
  await phone.page.getByRole('button', { name: '以这台手机的新居民登录' }).click()
}

test.describe('a newcomer', () => {
  test.use({ newcomer: true })

  test('a newcomer who looks around as a guest is led to the login by the red packet nearby, and then has it', async ({ phone }) => {
    await stand(phone, riverside)
    await open(phone)
    await phone.top.getByRole('button', { name: '游客模式浏览' }).click()
    await phone.top.getByRole('button', { name: '知道了' }).click()
    await askForTeaPacket(phone)
    await expect(phone.toast('请先登录后再领取')).toBeVisible()
    await logInAsNewcomer(phone)
    await expect(phone.top).toHaveAttribute('data-page', 'pages/square-coupon/index')
    await claim(phone)
    await expect(phone.toast('红包2元已入账')).toBeVisible()
    await phone.open('/pages/my/balance-detail')
    await expect(phone.top).toContainText('2.00')
  })
})

test('the second resident on a phone claims the red packet nearby like the first', async ({ phone }) => {
  await stand(phone, riverside)
  await phone.login('member')
  await open(phone)
  await claimTeaPacket(phone)

  await phone.open('/pages/login/login')
  await logInAsNewcomer(phone)
  await expect(phone.top).toHaveAttribute('data-page', 'pages/chat/chat')
  await claimTeaPacket(phone)
})

test('after a move within the district every page tells the same new distance', async ({ phone }) => {
  await stand(phone, riverside)
  await phone.login('member')
  await open(phone)
  await stand(phone, station)
  await phone.page.reload()
  await expect(phone.top.getByRole('button', { name: '切换地区' })).toContainText('咸安区')

  await phone.open('/pages/mall/business-list')
  const shop = phone.top.getByRole('article').filter({ hasText: '安家茶' })
  await expect(shop).toContainText('5.3km')
  await shop.getByRole('button', { name: /进店/ }).click()
  await expect(phone.top).toHaveAttribute('data-page', 'pages/mall/business-detail')
  await expect(phone.top).toContainText('5.3km')
  await phone.open('/pages/square-coupon/index')
  await expect(phone.top.getByRole('article').filter({ hasText: '奶茶红包' })).toContainText('5.3km')
})

test('in another city the mall and the community are there too, unless one has chosen a region', async ({ phone }) => {
  const region = (name: string) => phone.top.getByRole('button', { name })
  const isIn = async (city: string) => {
    await phone.open('/pages/mall/index?tab=nearby')
    await expect(region('选择地区')).toHaveText(city)
    await expect(phone.top.getByRole('article').first()).toContainText(city)
    await phone.open('/pages/community/community')
    await expect(region('切换地区')).toHaveText(city)
    await phone.open()
  }
  await stand(phone, riverside)
  await open(phone)
  await isIn('咸安区')
  await phone.open('/pages/mall/index?tab=nearby')
  // The browser would keep the former place for a minute.
  await phone.page.evaluate(coords => { navigator.geolocation.getCurrentPosition = tell => tell({ coords } as GeolocationPosition) }, nextCity as GeolocationCoordinates)
  await phone.top.getByRole('button', { name: /进店/ }).first().click()
  await expect.poll(() => phone.stored('currentRegion')).toContain('赤壁市')
  await phone.page.goBack()
  await expect(phone.top.getByRole('article').first()).toContainText('赤壁市')

  await stand(phone, nextCity)
  await phone.open()
  await phone.page.reload()
  await expect(region('切换地区')).toContainText('赤壁市')
  await isIn('赤壁市')

  await region('切换地区').click()
  const picker = phone.top.getByRole('dialog', { name: '选择区域' })
  await picker.getByRole('searchbox').fill('咸安')
  await picker.getByRole('button', { name: /咸安区/ }).click()
  await expect(phone.toast('已切换到')).toBeVisible()
  await isIn('咸安区')
  await phone.page.reload()
  await expect(region('切换地区')).toContainText('赤壁市')
  await isIn('咸安区')
  await region('切换地区').click()
  await picker.getByRole('button', { name: /重新定位/ }).click()
  await expect.poll(() => phone.stored('currentRegion')).toContain('赤壁市')
  await isIn('赤壁市')
})
