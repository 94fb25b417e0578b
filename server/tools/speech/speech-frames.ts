/** The frames of the speech socket, seen from the backend. */
import {
  JSON_PAYLOAD, LAST, LAST_NUMBERED, MSG_AUDIO_ONLY_REQUEST, MSG_ERROR_MESSAGE, MSG_FULL_CLIENT_REQUEST, MSG_FULL_SERVER_RESPONSE,
  NUMBERED, writeFrame,
} from '../../../src/shared/speech-frames'
import { type Refusal, refuse } from '../../core/call'

export const REQUEST = MSG_FULL_CLIENT_REQUEST << 4
export const AUDIO = MSG_AUDIO_ONLY_REQUEST << 4 | NUMBERED
export const LAST_AUDIO = MSG_AUDIO_ONLY_REQUEST << 4 | LAST

/** The numbers that error frames carry. */
export const fault = { own: 1000, frame: 1001, order: 1002, format: 1003, silent: 1004 }

export interface ClientFrame { kind: number; sequence?: number; payload: Buffer }

export function readFrame(frame: Buffer): ClientFrame {
  const kind = frame[1]
  const start = kind === AUDIO ? 12 : 8
  const isWhole = frame.length >= start && frame.readUInt32BE(start - 4) === frame.length - start
  if (!isWhole || frame[0] !== 0x11 || ![REQUEST, AUDIO, LAST_AUDIO].includes(kind)) refuse('数据帧有误', fault.frame)
  return { kind, sequence: kind === AUDIO ? frame.readUInt32BE(4) : undefined, payload: frame.subarray(start) }
}

/** The last result carries its number as a negative one. */
export const resultFrame = (sequence: number, isLast: boolean, result: object) => writeFrame(
  MSG_FULL_SERVER_RESPONSE, isLast ? LAST_NUMBERED : NUMBERED, JSON_PAYLOAD, [isLast ? -sequence : sequence], Buffer.from(JSON.stringify(result)),
)

export function errorFrame({ code, message }: Refusal) {
  const number = Buffer.alloc(4)
  number.writeUInt32BE(code)
  return writeFrame(MSG_ERROR_MESSAGE, 0, JSON_PAYLOAD, [], Buffer.concat([number, Buffer.from(message)]))
}
