/**
 * Speech to text as far as it goes without ears: the sound is checked for its form and for holding any,
 * and what was heard is the sentence in the settings.
 */
import type { WebSocket } from 'ws'
import { soundFormat } from '../../../src/shared/speech-frames'
import { area, flat, get, post, waitFor } from '../../core/area'
import { type Backend, type Call, type MerchantCall, Refusal, refuse } from '../../core/call'
import { type Spoken, synthesise } from './read-aloud'
import { holdsSound, soundOf } from './sound'
import { AUDIO, type ClientFrame, errorFrame, fault, LAST_AUDIO, readFrame, REQUEST, resultFrame } from './speech-frames'

const NOTE = '本地后端听不懂语音，这是设置里的句子'
const SILENT = '没有听到声音，请再说一次'

/** How much of the sentence each stretch of sound brings, while it is spoken. */
const CHARACTERS_A_FRAME = 4

declare module '../../core/calls' { interface Areas { speech: typeof speech } }
export const speech = area({
  voiceRecognize: post(waitFor(readSound, recognise)),
  voiceMerchantRecognize: post(waitFor(async (call: MerchantCall) => call.merchant && readSound(call), recognise)),
  speechReadAloud: get(waitFor(synthesise, sendSpoken)),
})

async function readSound(call: Call): Promise<Buffer> {
  return Buffer.from(await call.file().arrayBuffer())
}

function sendSpoken(call: Call, sound: Spoken) {
  return call.context.body(sound, 200, { 'Content-Type': 'audio/wav' })
}

function recognise(call: Call, file: Buffer) {
  const sound = soundOf(file)
  if (!holdsSound(sound)) refuse(SILENT)
  return flat({ data: { text: call.backend.settings.heard }, msg: NOTE })
}

/** Answers at the socket, where the words come while they are spoken. */
export function serveSpeech({ sockets, tokens, settings }: Backend) {
  sockets.serve('/ws/speech', (_, query) =>
    tokens.read(query.get('token') ?? '') && (socket => listen(socket, settings.heard)))
}

function listen(socket: WebSocket, sentence: string) {
  let next = 0
  let heard = false
  let over = false

  function take({ kind, sequence, payload }: ClientFrame) {
    if (over) return
    if (kind === REQUEST) {
      checkRequest(payload)
      next = 1
      return
    }
    if (!next || (kind === AUDIO && sequence !== next)) refuse('音频帧的顺序有误', fault.order)
    if (payload.length % 2) refuse('音频须为16位', fault.format)
    heard ||= holdsSound(payload)
    over = kind === LAST_AUDIO
    if (over && !heard) refuse(SILENT, fault.silent)
    const text = over ? sentence : sentence.slice(0, next * CHARACTERS_A_FRAME)
    if (heard) socket.send(resultFrame(next, over, { result: { text }, is_final: over, note: NOTE }))
    next++
  }

  socket.on('error', () => socket.terminate())
  socket.on('message', (message: Buffer, isBinary) => {
    if (!isBinary) return socket.send(JSON.stringify({ type: 'error', message: '语音数据须为二进制' }))
    try {
      take(readFrame(message))
    } catch (error) {
      socket.send(errorFrame(error instanceof Refusal ? error : new Refusal('语音识别服务错误', fault.own)))
    }
  })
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
