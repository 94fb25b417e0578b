/** The frames of the speech socket: a header, a sequence number where it announces one, the payload's size, the payload. */
import { refuse, type Refusal } from './call'

export const REQUEST = 0x10
export const AUDIO = 0x21
export const LAST_AUDIO = 0x22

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
export function resultFrame(sequence: number, isLast: boolean, result: Record<string, unknown>): Buffer {
  const payload = Buffer.from(JSON.stringify(result))
  const numbers = Buffer.alloc(8)
  numbers.writeInt32BE(isLast ? -sequence : sequence, 0)
  numbers.writeUInt32BE(payload.length, 4)
  return Buffer.concat([Buffer.from([0x11, isLast ? 0x93 : 0x91, 0x10, 0]), numbers, payload])
}

export function errorFrame({ code, message }: Refusal): Buffer {
  const text = Buffer.from(message)
  const numbers = Buffer.alloc(8)
  numbers.writeUInt32BE(4 + text.length, 0)
  numbers.writeUInt32BE(code, 4)
  return Buffer.concat([Buffer.from([0x11, 0xf0, 0x10, 0]), numbers, text])
}
