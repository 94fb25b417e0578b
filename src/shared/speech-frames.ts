/**
 * The frames of the speech socket, each one binary message: a header of four bytes, then a sequence number where the flags
 * announce one, the size of the payload, the payload. Numbers are big-endian.
 */
export const MSG_FULL_CLIENT_REQUEST = 1
export const MSG_AUDIO_ONLY_REQUEST = 2
export const MSG_FULL_SERVER_RESPONSE = 9
export const MSG_ERROR_MESSAGE = 15

export const NUMBERED = 1
export const LAST = 2
export const LAST_NUMBERED = 3
export const JSON_PAYLOAD = 1

type ServerFrame =
  | { type: 'result'; sequence: number; payload: string }
  | { type: 'error'; code: number; message: string }

type Bytes = Uint8Array<ArrayBuffer>

/** The sound as it goes out: bare samples. */
export const soundFormat = { format: 'pcm', codec: 'raw', rate: 16000, bits: 16, channel: 1 }

/** Announces the sound that follows, and says how its text shall come. */
export function fullClientRequest(now = Date.now()): Bytes {
  const request = {
    user: { uid: `qv_user_${now}` },
    audio: soundFormat,
    request: { model_name: 'bigmodel', enable_itn: true, enable_punc: true, enable_ddc: true, result_type: 'single' },
  }
  return writeFrame(MSG_FULL_CLIENT_REQUEST, 0, JSON_PAYLOAD, [], new TextEncoder().encode(JSON.stringify(request)))
}

export const audioFrame = (sequence: number, sound: Bytes) => writeFrame(MSG_AUDIO_ONLY_REQUEST, NUMBERED, 0, [sequence], sound)

/** Ends the sound; without any it is the end signal alone. */
export const lastAudioFrame = (sound: Bytes = new Uint8Array()) => writeFrame(MSG_AUDIO_ONLY_REQUEST, LAST, 0, [], sound)

export function writeFrame(type: number, flags: number, serialisation: number, numbers: number[], payload: Uint8Array): Bytes {
  const start = 4 + 4 * numbers.length + 4
  const bytes = new Uint8Array(start + payload.length)
  bytes.set([0x11, type << 4 | flags, serialisation << 4, 0])
  const view = new DataView(bytes.buffer)
  ;[...numbers, payload.length].forEach((number, i) => view.setUint32(4 + 4 * i, number))
  bytes.set(payload, start)
  return bytes
}

/** Nothing for a frame of another kind; throws when the frame is broken. */
export function readServerFrame(message: ArrayBuffer): ServerFrame | undefined {
  if (message.byteLength < 8) throw new RangeError(`数据包太短: ${message.byteLength}`)
  const view = new DataView(message)
  const type = view.getUint8(1) >> 4
  const flags = view.getUint8(1) & 15
  const isJson = view.getUint8(2) >> 4 === JSON_PAYLOAD

  let at = (view.getUint8(0) & 15) * 4
  let sequence = 0
  if (flags === NUMBERED || flags === LAST_NUMBERED) {
    const number = view.getInt32(at)
    sequence = flags === LAST_NUMBERED ? -Math.abs(number) : number
    at += 4
  }
  const size = view.getUint32(at)
  const payload = message.slice(at + 4, at + 4 + size)
  if (payload.byteLength < size) throw new RangeError(`Payload不完整: expected=${size}, actual=${payload.byteLength}`)

  const text = (from = 0) => new TextDecoder().decode(payload.slice(from))
  if (type === MSG_FULL_SERVER_RESPONSE && isJson) return { type: 'result', sequence, payload: text() }
  if (type !== MSG_ERROR_MESSAGE) return undefined
  return size < 4 ? { type: 'error', code: 0, message: '' } : { type: 'error', code: new DataView(payload).getUint32(0), message: text(4) }
}
