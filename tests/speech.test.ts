/** The phone's speech services and the backend's recogniser, talking to each other. */
import { once } from 'node:events'
import { writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { products } from '../server/catalog/products/tables'
import { type RunningBackend, startBackend } from '../server/runtime/backend'
import { openPhrase } from '../server/tools/speech/ears'
import { asBytes } from '../server/tools/speech/spelling'
import { SAMPLE_RATE, type Sound, wavFile } from '../src/platform/sound'
import { audioFrame, fullClientRequest, lastAudioFrame } from '../src/shared/speech-frames'
import { appConfig } from '../src/utils/config'
import { authStore } from '../src/utils/identity/auth'
import speech from '../src/utils/voice/speech-socket'
import { microphone, silence } from './microphone'
import { sing, toneModel } from './tones'

vi.mock('../src/platform/recorder', () => import('./microphone'))

let backend: RunningBackend
beforeAll(async () => {
  vi.stubGlobal('WebSocket', WebSocket)
  backend = await startBackend({ port: 0, secret: 'test', settings: { speech: toneModel() } })
})
afterAll(() => backend.close())

beforeEach(() => {
  vi.spyOn(appConfig, 'speechWsUrl', 'get').mockReturnValue(`${backend.url.replace('http', 'ws')}/ws/speech`)
  authStore.loginMember(backend.tokens.issue({ kind: 'member', id: 1 }))
})

/** Speaks for as long as pieces come, then lets go; gives all that came back. */
async function speak(pieces: Sound[], rest: Sound): Promise<unknown[]> {
  const heard: unknown[] = []
  const answer = new Promise(resolve => {
    speech.setCallbacks(({ text, isFinal }) => {
      heard.push(text)
      if (isFinal) resolve(text)
    }, error => {
      heard.push(error)
      resolve(error)
    })
  })
  await speech.connect()
  speech.sendFullClientRequest()
  speech.startRealtimeStream()
  pieces.forEach(microphone.say)
  microphone.rest = rest
  speech.stopRealtimeStream()
  await answer
  speech.close()
  return heard
}

test('what is said before the button is let go is heard, however short', async () => {
  expect((await speak([], sing('奶茶'))).at(-1)).toBe('奶茶')
  expect(await speak([silence, sing('附近有什么')], sing('好吃的'))).toEqual(['附近有什么', '附近有什么好吃的', '附近有什么好吃的'])
  expect(await speak([], silence)).toEqual([{ code: 'VOLC_ERROR_1004', message: '没有听到声音，请再说一次' }])
})

test('a socket that never opens is given up after 8 seconds, and what it does later changes nothing', async () => {
  const connections: Duplex[] = []
  const mute = createServer().on('upgrade', (_, connection) => connections.push(connection.resume()))
  await new Promise<void>(resolve => mute.listen(0, '127.0.0.1', resolve))
  vi.spyOn(appConfig, 'speechWsUrl', 'get').mockReturnValue(`ws://127.0.0.1:${(mute.address() as AddressInfo).port}`)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const statuses: string[] = []
  speech.setCallbacks(undefined, undefined, status => statuses.push(status))

  const attempt = speech.connect()
  await expect.poll(() => connections).toHaveLength(1)
  vi.advanceTimersByTime(8000)
  await expect(attempt).rejects.toBe('WebSocket连接超时(8s)')
  vi.useRealTimers()
  await expect.poll(() => connections[0].readableEnded).toBe(true)
  expect([speech.isConnected, statuses]).toEqual([false, []])
  mute.close()
})

const request = Buffer.from(fullClientRequest())
const otherRate = Buffer.from(request)
otherRate.write('8', otherRate.indexOf('16000') + 1)

test.each([
  ['text', 'hello', '语音数据须为二进制'],
  ['a frame cut short', request.subarray(0, 40), '数据帧有误'],
  ['a few bytes', Buffer.of(1, 2), '数据帧有误'],
  ['sound that nobody announced', audioFrame(1, new Uint8Array(2)), '音频帧的顺序有误'],
  ['an end without a beginning', lastAudioFrame(), '音频帧的顺序有误'],
  ['a request for other sound', otherRate, '语音请求的格式有误'],
])('the backend refuses %s, and goes on', async (_, message, why) => {
  const socket = new WebSocket(`${appConfig.speechWsUrl}?token=${authStore.getMemberToken()}`)
  await once(socket, 'open')
  const answered = once(socket, 'message')
  socket.send(message)
  expect(String((await answered)[0])).toContain(why)
  expect(socket.readyState).toBe(WebSocket.OPEN)
  socket.close()
})

test('without a login the socket stays closed', async () => {
  const [fault] = await once(new WebSocket(`${appConfig.speechWsUrl}?token=forged`), 'error')
  expect(String(fault)).toContain('401')
})

/** The file with another chunk before its sound, as some recorders write it. */
async function withNotes(file: Blob): Promise<Blob> {
  const bytes = Buffer.from(await file.arrayBuffer())
  return new Blob([bytes.subarray(0, 36), Buffer.from('LIST\x03\0\0\0abc\0', 'latin1'), bytes.subarray(36)])
}

function upload(file: Blob, { url } = backend, path = '/api/voice/recognize'): Promise<{ msg: string; data: { text: string } }> {
  const body = new FormData()
  body.append('file', file, 'file.wav')
  return fetch(url + path, { method: 'POST', body }).then(response => response.json())
}

test.each([
  ['a phrase', async () => wavFile(sing('一杯热奶茶')), { status: 1, data: { text: '一杯热奶茶' } }],
  ['a phrase after other chunks', () => withNotes(wavFile(sing('一杯热奶茶'))), { status: 1, data: { text: '一杯热奶茶' } }],
  ['silence', async () => wavFile(silence), { status: 0, msg: '没有听到声音，请再说一次' }],
  ['more than a minute', async () => wavFile(new Int16Array(66 * SAMPLE_RATE)), { status: 0, msg: '录音过长，请在一分钟内说完' }],
  ['half a header', async () => wavFile(sing('奶茶')).slice(0, 30), { status: 0, msg: '录音里没有声音数据' }],
  ['something else', async () => new Blob(['hello']), { status: 0, msg: '录音不是WAV文件' }],
])('%s is uploaded', async (_, file, expected) => {
  expect(await upload(await file())).toMatchObject(expected)
  expect(await upload(await file(), backend, '/api/voice/merchant-recognize')).toMatchObject({ status: 0, msg: '请先登录商户账号' })
})

test('phrases that nobody ends make room, while whoever goes on speaking is heard', async () => {
  const [abandoned, speaking] = [openPhrase(backend), openPhrase(backend)]
  const say = (text: string, isLast: boolean) => speaking(new Uint8Array(sing(text).buffer), isLast)
  for (let others = 0; others < 60; others++) {
    openPhrase(backend)
    if (others % 20 === 0) await say('奶', false)
  }
  expect(await say('茶', true)).toBe('奶茶')
  await expect(abandoned(new Uint8Array(), true)).rejects.toThrow('识别服务暂不可用')
})

test('more sound than the memory holds is refused, and others are heard afterwards', async () => {
  const minute = new Uint8Array(2 * 60 * SAMPLE_RATE)
  const told = await Promise.all(Array.from({ length: 40 }, () => openPhrase(backend)(minute, true).catch(String)))
  expect(told.filter(text => text.includes('现在使用的人较多'))).not.toHaveLength(0)
  expect(await openPhrase(backend)(new Uint8Array(sing('奶茶').buffer), true)).toBe('奶茶')
})

test('a text is read aloud, where the machine can', async () => {
  const read = await fetch(`${backend.url}/api/speech/text2audio?tex=收款12.5元&spd=99`)
  expect(await read.text()).toMatch(/^RIFF|本机没有语音合成，无法朗读/)
})

test('who says a word isn’t held up by who talks for a minute', async () => {
  const long = upload(wavFile(sing('附近有什么好吃的一杯热奶茶'.repeat(23))))
  const short = upload(wavFile(sing('奶茶')))
  expect((await Promise.race([long, short])).data.text).toBe('奶茶')
  expect((await long).data.text).toHaveLength(23 * 13)
})

test.each([
  ['characters', (character: string) => character],
  ['their bytes', (character: string) => `▁${asBytes(character)}`],
])('of words that sound alike the one is heard that a dish is called, by a model that writes %s', async (_, spell) => {
  const town = await startBackend({ port: 0, secret: 'test', settings: { speech: toneModel(spell) } })
  const [dish, other] = town.store.all(products, { onSale: true })
  town.store.change(products, dish.id, { name: '奶查' })
  town.store.change(products, other.id, { name: '奶茶:3' })
  expect((await upload(wavFile(sing('一杯热奶茶')), town)).data.text).toBe('一杯热奶查')
  await town.close()
})

test('a model that can’t be used deafens the town, and does it no other harm', async () => {
  const speech = toneModel()
  writeFileSync(`${speech}/encoder.onnx`, 'half a download')
  const town = await startBackend({ port: 0, secret: 'test', settings: { speech } })
  const log = vi.spyOn(console, 'error').mockReturnValue()
  expect(await upload(wavFile(sing('奶茶')), town)).toMatchObject({ status: 0, msg: '识别服务暂不可用' })
  expect(log).toHaveBeenCalledOnce()
  await town.close()
})
