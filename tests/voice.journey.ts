/** Speaking instead of typing, into the test browser's microphone: it sings a question each time that it is opened. */
import { writeFileSync } from 'node:fs'
import config from '../playwright.config'
import { wavFile } from '../src/platform/sound'
import { expect, type Phone, test } from './phone'
import { sing, toneModel } from './tones'

const QUESTION = '附近有什么好吃的'
const speech = toneModel()
const song = `${speech}/question.wav`
// It begins with the microphone, which a busy machine hears a little later.
writeFileSync(song, Buffer.from(await wavFile(sing(`    ${QUESTION} `)).arrayBuffer()))
const { launchOptions } = config.use!
test.use({ speech, launchOptions: { ...launchOptions, args: [...launchOptions!.args!, `--use-file-for-fake-audio-capture=${song}%noloop`] } })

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
  await phone.agree()
  await phone.open()
})

const openMicrophones = (phone: Phone) =>
  phone.page.evaluate(() => window.microphones.filter(track => track.readyState === 'live').length)

async function hold(phone: Phone, button = '') {
  await phone.top.getByRole('button', { name: button || '按住说话' }).hover()
  await phone.page.mouse.down()
}

async function speak(phone: Phone, button?: string) {
  await hold(phone, button)
  await expect(phone.top.getByText('正在聆听...').first()).toBeVisible()
  // As long as the question lasts.
  await phone.page.waitForTimeout(3000)
}

test('a question that is spoken becomes the text to send, and the assistant answers it', async ({ phone }) => {
  await speak(phone)
  expect(await openMicrophones(phone)).toBe(1)
  await phone.page.mouse.up()
  await expect(phone.top.getByLabel('输入指令')).toHaveValue(QUESTION)
  expect(await openMicrophones(phone)).toBe(0)
  await phone.top.getByLabel('输入指令').press('Enter')
  await expect(phone.top.getByRole('button', { name: '进店看看' }).first()).toBeVisible()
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
  await expect(phone.top.getByLabel('输入指令')).toHaveValue(QUESTION)
})

test.describe('without a model', () => {
  test.use({ speech: undefined })

  for (const [path, panel, why] of [
    ['chat/chat', '', '语音识别失败：识别服务暂不可用'],
    ['community/publish', 'AI辅助发帖', '识别服务暂不可用'],
    ['ai-member/knowledge', 'AI 智能生成知识', '识别服务暂不可用'],
  ]) {
    test(`people who speak read why they aren’t heard: ${path}`, async ({ phone }) => {
      await phone.login('member')
      await phone.login('merchant')
      await phone.page.reload()
      await phone.open(`/pages/${path}`)
      if (panel) await phone.top.getByRole('button', { name: panel }).click()
      await speak(phone, panel && '长按说话')
      await phone.page.mouse.up()
      await expect(phone.toast(why)).toBeVisible()
    })
  }
})
