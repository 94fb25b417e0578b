/** Speaking instead of typing, into the test browser's microphone, which beeps twice a second. */
import { expect, type Phone, test } from './phone'

declare global { interface Window { microphones: MediaStreamTrack[] } }

test.beforeEach(async ({ phone }) => {
  await phone.page.addInitScript(() => {
    window.microphones = []
    const ask = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async wanted => {
      const stream = await ask(wanted)
      window.microphones.push(...stream.getTracks())
      return stream
    }
  })
  await phone.store('has_agreed_privacy', true)
  await phone.open()
})

const openMicrophones = (phone: Phone) =>
  phone.page.evaluate(() => window.microphones.filter(track => track.readyState === 'live').length)

async function hold(phone: Phone) {
  await phone.top.getByRole('button', { name: '按住说话' }).hover()
  await phone.page.mouse.down()
}

async function speak(phone: Phone) {
  await hold(phone)
  await expect(phone.top.getByText('正在聆听...')).toBeVisible()
  await phone.page.waitForTimeout(700)
}

test('a phrase of less than a second becomes the text to send', async ({ phone }) => {
  await speak(phone)
  expect(await openMicrophones(phone)).toBe(1)
  await phone.page.mouse.up()
  await expect(phone.top.getByLabel('输入指令')).toHaveValue(phone.backend.settings.heard)
  expect(await openMicrophones(phone)).toBe(0)
})

test('a tap, a finger that slid away and a page that was left send nothing and close the microphone', async ({ phone }) => {
  const uploads: string[] = []
  phone.page.on('request', request => { if (request.url().includes('/api/voice/')) uploads.push(request.url()) })

  // In one go: on a busy machine two steps would last as long as a phrase.
  await phone.top.getByRole('button', { name: '按住说话' }).click()
  await expect(phone.top.getByLabel('输入指令')).toBeVisible()

  await speak(phone)
  await phone.page.mouse.move(200, 300)
  await expect(phone.top.getByText('松开取消')).toBeVisible()
  await phone.page.mouse.up()
  await expect(phone.top.getByLabel('输入指令')).toBeVisible()

  await speak(phone)
  await phone.page.evaluate(() => { location.hash = '/pages/settings/index' })
  await expect(phone.top).toHaveAttribute('data-page', 'pages/settings/index')
  await expect.poll(() => openMicrophones(phone)).toBe(0)
  await phone.page.mouse.up()
  expect(uploads).toEqual([])
})

test('a refused microphone and a backend that is away are told, and the next phrase is heard', async ({ phone }) => {
  await phone.page.evaluate(() => {
    const { getUserMedia } = navigator.mediaDevices
    navigator.mediaDevices.getUserMedia = () => {
      navigator.mediaDevices.getUserMedia = getUserMedia
      return Promise.reject(new DOMException('Permission denied', 'NotAllowedError'))
    }
  })
  await hold(phone)
  await expect(phone.toast('语音识别失败：请授权麦克风权限')).toBeVisible()
  await phone.page.mouse.up()

  await phone.page.route('**/api/voice/recognize', route => route.abort(), { times: 1 })
  await speak(phone)
  await phone.page.mouse.up()
  await expect(phone.toast('语音识别失败：网络异常，请重试')).toBeVisible()

  await speak(phone)
  await phone.page.mouse.up()
  await expect(phone.top.getByLabel('输入指令')).toHaveValue(phone.backend.settings.heard)
})
