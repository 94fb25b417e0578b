import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { WebSocket } from 'ws'
import { type RunningBackend, startBackend } from '../server/runtime/backend'
import { resultFrame } from '../server/tools/speech/speech-frames'
import { useHoldToTalk } from '../src/composables/hold-to-talk'
import type { Page } from '../src/platform/navigation'
import { pageKey } from '../src/platform/page'
import { appConfig } from '../src/utils/config'
import { authStore } from '../src/utils/identity/auth'
import { microphone, silence } from './microphone'
import { sing, toneModel } from './tones'

vi.mock('../src/platform/recorder', () => import('./microphone'))
vi.stubGlobal('WebSocket', WebSocket)
vi.stubGlobal('navigator', {})

const speech = toneModel()
let backend: RunningBackend
beforeEach(async () => {
  backend = await startBackend({ port: 0, secret: 'test', settings: { speech } })
  vi.spyOn(appConfig, 'apiBaseUrl', 'get').mockReturnValue(backend.url)
  authStore.loginMember(backend.tokens.issue({ kind: 'member', id: 1 }))
  microphone.recordings = 0
  microphone.rest = sing('一杯热奶茶')
})
afterEach(async () => {
  vi.useRealTimers()
  await backend.close()
})

/** A page with a button that is being held; `told` gathers what the page gets to hear. */
async function hold() {
  const told: string[] = []
  const page = createApp({}).provide(pageKey, { hooks: {} } as Page)
  const voice = page.runWithContext(() => effectScope().run(() => useHoldToTalk({
    mode: 'stream',
    onText: (text, by) => told.push(`${by}: ${text}`),
    onFailure: (why, by) => told.push(`${by}: ${why}`),
  })))!
  await vi.dynamicImportSettled()
  vi.setSystemTime(0)
  voice.press()
  await expect.poll(() => voice.state).toBe('recording')
  vi.setSystemTime(1000)
  return { voice, told }
}

test('words come while they are spoken, the text when the button is let go', async () => {
  const { voice, told } = await hold()
  microphone.say(sing('一杯热'))
  await expect.poll(() => voice.liveText).toMatch(/^一/)
  microphone.rest = sing('奶茶')
  voice.release()
  await expect.poll(() => told).toEqual(['stream: 一杯热奶茶'])
  expect([voice.state, voice.liveText]).toEqual(['idle', ''])
})

test('a recording takes over when the socket is lost in the middle of a phrase', async () => {
  const { voice, told } = await hold()
  backend.sockets.close()
  await expect.poll(() => microphone.recordings).toBe(2)
  voice.release()
  await expect.poll(() => told).toEqual(['record: 一杯热奶茶'])
})

test('a socket that is lost after the phrase ends it, and the microphone stays off', async () => {
  backend.sockets.serve('/ws/speech', () => socket => socket.on('message', () => {}))
  const { voice, told } = await hold()
  voice.release()
  backend.sockets.close()
  await expect.poll(() => told).toEqual(['stream: 语音识别异常，请重试'])
  expect([voice.state, microphone.recordings]).toEqual(['idle', 1])
})

test('who wasn’t heard reads what the backend says of it', async () => {
  microphone.rest = silence
  const { voice, told } = await hold()
  voice.release()
  await expect.poll(() => told).toEqual(['stream: 没有听到声音，请再说一次'])
})

test.each([
  ['nothing was heard', '', 'stream: 识别超时，请重试'],
  ['a sentence was finished', '一杯热奶茶。', 'stream: 一杯热奶茶。'],
])('a last answer that never comes is waited for five seconds when %s before', async (_, text, outcome) => {
  backend.sockets.serve('/ws/speech', () => socket => {
    socket.once('message', () => socket.send(resultFrame(1, false, { result: { text }, is_final: true })))
  })
  const { voice, told } = await hold()
  await expect.poll(() => voice.liveText).toBe(text)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  voice.release()
  vi.advanceTimersByTime(4999)
  expect(voice.state).toBe('recognising')
  vi.advanceTimersByTime(1)
  expect([voice.state, told]).toEqual(['idle', [outcome]])
})

test('where nothing hears, a recording begins at once, and the person reads that it was in vain', async () => {
  await backend.close()
  backend = await startBackend({ port: 0, secret: 'test' })
  vi.spyOn(appConfig, 'apiBaseUrl', 'get').mockReturnValue(backend.url)
  const { voice, told } = await hold()
  voice.release()
  await expect.poll(() => told).toEqual(['record: 识别服务暂不可用'])
  expect(microphone.recordings).toBe(1)
})

test('a phrase ends by itself after a minute', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { voice, told } = await hold()
  microphone.say(sing('一杯热'))
  await expect.poll(() => voice.liveText).toMatch(/^一/)
  vi.advanceTimersByTime(60_000)
  expect(voice.state).toBe('recognising')
  await expect.poll(() => told).toEqual(['stream: 一杯热一杯热奶茶'])
})
