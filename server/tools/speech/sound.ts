/** The sound in a recording. */
import { refuse } from '../../core/call'

const SAMPLE_RATE = 16000

/** The samples of a WAV file, which must have the form that the phone records in. */
export function soundOf(file: Buffer): Buffer {
  if (file.toString('latin1', 0, 4) !== 'RIFF' || file.toString('latin1', 8, 12) !== 'WAVE') refuse('录音不是WAV文件')
  let format: Buffer | undefined
  for (let at = 12; at + 8 <= file.length;) {
    const size = file.readUInt32LE(at + 4)
    const body = file.subarray(at + 8, at + 8 + size)
    const name = file.toString('latin1', at, at + 4)
    if (name === 'fmt ') format = body
    if (name === 'data') return isOurs(format) ? body : refuse('录音须为16000Hz单声道16位')
    at += 8 + size + size % 2
  }
  refuse('录音里没有声音数据')
}

const isOurs = (format?: Buffer) => format !== undefined && format.length >= 16 && format.readUInt16LE(0) === 1
  && format.readUInt16LE(2) === 1 && format.readUInt32LE(4) === SAMPLE_RATE && format.readUInt16LE(14) === 16
