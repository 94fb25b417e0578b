/** Speech to text, by the model in the settings, and text to speech. */
import type { WebSocket } from 'ws'
import { soundFormat } from '../../../src/shared/speech-frames'
import { area, flat, get, post, waitFor } from '../../core/area'
import { type Backend, type Call, type MerchantCall, Refusal, refuse } from '../../core/call'
import { type Hear, openPhrase } from './ears'
import { type Spoken, synthesise } from './read-aloud'
import { soundOf } from './sound'
import { AUDIO, type ClientFrame, errorFrame, fault, LAST_AUDIO, readFrame, REQUEST, resultFrame } from './speech-frames'

const SILENT = '没有听到声音，请再说一次'

/** A whole quarter may share one address. */
const STRANGERS_PHRASES_AN_HOUR = 600

declare module '../../core/calls' { interface Areas { speech: typeof speech } }
export const speech = area({
  voiceRecognize: post(waitFor(recognise, tell)),
  voiceMerchantRecognize: post(waitFor(async (call: MerchantCall) => call.merchant && recognise(call), tell)),
  speechReadAloud: get(waitFor(synthesise, sendSpoken)),
})

async function recognise(call: Call): Promise<string> {
  call.limitStrangers('speech', STRANGERS_PHRASES_AN_HOUR)
  const sound = soundOf(Buffer.from(await call.file().arrayBuffer()))
  return openPhrase(call.backend)(sound, true)
}

function tell(_: Call, text: string) {
  return flat({ data: { text: text || refuse(SILENT) } })
}

function sendSpoken(call: Call, sound: Spoken) {
  return call.context.body(sound, 200, { 'Content-Type': 'audio/wav' })
}

/** Answers at the socket, where the words come while they are spoken. Without a model there is none, and phones record. */
export function serveSpeech(backend: Backend) {
  const { sockets, tokens, settings } = backend
  if (settings.speech) sockets.serve('/ws/speech', (_, query) => tokens.read(query.get('token') ?? '') && (socket => listen(socket, backend)))
}

function listen(socket: WebSocket, backend: Backend) {
  let hear: Hear | undefined
  let next = 1
  let over = false

  async function take({ kind, sequence, payload }: ClientFrame) {
    if (over) return
    if (kind === REQUEST) {
      checkRequest(payload)
      hear ??= openPhrase(backend)
      return
    }
    if (!hear || (kind === AUDIO && sequence !== next)) refuse('音频帧的顺序有误', fault.order)
    if (payload.length % 2) refuse('音频须为16位', fault.format)
    over = kind === LAST_AUDIO
    const [number, isLast] = [next++, over]
    const text = await hear(payload, isLast)
    if (isLast && !text) refuse(SILENT, fault.silent)
    socket.send(resultFrame(number, isLast, { result: { text }, is_final: isLast }))
  }

  async function receive(message: Buffer, isBinary: boolean) {
    if (!isBinary) return socket.send(JSON.stringify({ type: 'error', message: '语音数据须为二进制' }))
    try {
      await take(readFrame(message))
    } catch (error) {
      socket.send(errorFrame(error instanceof Refusal ? error : new Refusal('语音识别服务错误', fault.own)))
    }
  }

  socket.on('error', () => socket.terminate())
  // A phone that goes away in the middle of a phrase has ended it.
  socket.on('close', () => { if (!over) hear?.(new Uint8Array(), true).catch(() => {}) })
  socket.on('message', (message: Buffer, isBinary) => void receive(message, isBinary))
}

function checkRequest(payload: Buffer) {
  try {
    const { audio } = JSON.parse(String(payload)) as { audio: Record<string, unknown> }
    if (Object.entries(soundFormat).every(([name, value]) => audio[name] === value)) return
  } catch {
    // Told below, as any other request that doesn't fit.
  }
  refuse('语音请求的格式有误', fault.format)
}
