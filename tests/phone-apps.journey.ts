/** What the app hands over to the phone it runs on. */
import { expect, type Phone, test } from './phone'

const ANDROID = 'Mozilla/5.0 (Linux; Android 13; 2201117TG) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Mobile Safari/537.36'
const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.5 Mobile/15E148 Safari/604.1'

/** Where the browser was sent. No other app is there to take it, so the addresses go nowhere. */
async function noteWays({ page }: Phone) {
  const ways: string[] = []
  await page.exposeFunction('noteWay', (way: string) => ways.push(way))
  await page.addInitScript(() => {
    navigation.addEventListener('navigate', event => {
      if (!event.destination.url.startsWith(location.origin)) (window as unknown as { noteWay: (way: string) => void }).noteWay(event.destination.url)
    })
  })
  await page.route(/maps\.apple\.com|uri\.amap\.com/, route => route.fulfill({ status: 204 }))
  return ways
}

for (const [phoneName, userAgent, expected] of [
  ['an Android phone', ANDROID, [/^androidamap:\/\/navi\?sourceApplication=Vorlane&lat=29\.\d+&lon=114\.\d+&dev=0&style=2$/, /^geo:/]],
  ['an iPhone', IPHONE, [/^iosamap:\/\/navi/, /^https:\/\/maps\.apple\.com\//]],
  ['WeChat', `${IPHONE} MicroMessenger/8.0.49`, [/^https:\/\/uri\.amap\.com\/navigation\?to=114\.\d+%2C29/]],
] as const) {
  test.describe(phoneName, () => {
    test.use({ userAgent })
    test('the way to a shop opens in Amap, else in the phone’s own map', async ({ phone }) => {
      const ways = await noteWays(phone)
      await phone.open('/pages/mall/business-detail?id=1')
      await phone.top.getByRole('button', { name: '导航' }).click()
      await expect.poll(() => ways).toEqual(expected.map(way => expect.stringMatching(way)))
    })
  })
}

interface Passed { title?: string; url?: string; files?: string[] }

/** A phone's own sheet, by which something leaves for another app; headless browsers have none. */
async function giveSheet({ page }: Phone) {
  const passed: Passed[] = []
  await page.exposeFunction('notePassed', (content: Passed) => passed.push(content))
  await page.addInitScript(() => {
    navigator.canShare = () => true
    navigator.share = async ({ title, url, files }: ShareData = {}) =>
      (window as unknown as { notePassed: (content: Passed) => void }).notePassed({ title, url, files: files?.map(({ name }) => name) })
  })
  return passed
}

test('a page and a poster leave by the phone’s own sheet, and the window is called after the page', async ({ phone }) => {
  const passed = await giveSheet(phone)
  await phone.login('member')
  await phone.open('/pages/mall/business-detail?id=1')
  const title = '安家茶手作奶茶 - Vorlane推荐好店'
  await expect(phone.page).toHaveTitle(title)
  await phone.top.getByRole('button', { name: '转发' }).click()
  await expect.poll(() => passed).toEqual([{ title, url: `${phone.backend.url}/#/pages/mall/business-detail?id=1` }])

  await phone.open('/pages/my/invite')
  await expect(phone.page).toHaveTitle('推广中心')
  await phone.top.getByRole('button', { name: '生成推广海报' }).click()
  await phone.top.getByRole('button', { name: '保存到相册' }).click()
  await expect(phone.toast('海报已保存到相册')).toBeVisible()
  await expect(phone.top.getByRole('dialog', { name: '推广海报' })).toBeHidden()
  expect(passed[1]).toEqual({ files: ['推广海报.png'] })
})

test.describe('WeChat', () => {
  test.use({ userAgent: `${IPHONE} MicroMessenger/8.0.49` })
  test('shows a picture that is to be saved, for a long press', async ({ phone }) => {
    await phone.login('merchant')
    await phone.open('/pages/partner/qrcode')
    await phone.top.getByRole('button', { name: '保存到相册' }).click()
    const shown = phone.page.getByRole('dialog', { name: '长按图片，保存到手机' }).getByRole('img')
    await expect(shown).toHaveAttribute('src', /^data:image\/png;base64,/)
  })
})

test('the counter’s phone stays awake on the page of its payments, and only there', async ({ phone }) => {
  const { page } = phone
  // A browser without a screen can't keep it on.
  await page.addInitScript(() => {
    const state = Object.assign(window, { awake: 0 })
    navigator.wakeLock.request = async () => {
      state.awake++
      return { release: async () => { state.awake-- } } as WakeLockSentinel
    }
  })
  const awake = () => page.evaluate(() => (window as Window & { awake?: number }).awake)
  await phone.login('merchant')
  await phone.open('/pages/merchant/payment/voice')
  await expect.poll(awake).toBe(1)
  await phone.top.getByRole('button', { name: '查看全部' }).click()
  await expect.poll(awake).toBe(0)
  await page.goBack()
  await expect.poll(awake).toBe(1)
})
