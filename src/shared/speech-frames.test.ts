import { expect, test } from 'vitest'
import { audioFrame, fullClientRequest, lastAudioFrame, readServerFrame } from './speech-frames'

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex')
const bytes = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(' ', ''), 'hex'))
const inHex = (text: string) => Buffer.from(text).toString('hex')

test.each([
  ['the end signal', lastAudioFrame(), '11220000 00000000'],
  ['the last sound', lastAudioFrame(bytes('0102')), '11220000 00000002 0102'],
  ['numbered sound', audioFrame(258, bytes('ff7f')), '11210000 00000102 00000002 ff7f'],
])('%s goes out to the byte', (_, frame, expected) => expect(hex(frame)).toBe(expected.replaceAll(' ', '')))

test('the full client request announces the sound and its own size', () => {
  const frame = fullClientRequest(1700000000000)
  const payload = Buffer.from(frame.slice(8))
  expect(hex(frame.slice(0, 4))).toBe('11101000')
  expect(Buffer.from(frame).readUInt32BE(4)).toBe(payload.length)
  expect(JSON.parse(String(payload))).toEqual({
    user: { uid: 'qv_user_1700000000000' },
    audio: { format: 'pcm', codec: 'raw', rate: 16000, bits: 16, channel: 1 },
    request: { model_name: 'bigmodel', enable_itn: true, enable_punc: true, enable_ddc: true, result_type: 'single' },
  })
})

test.each([
  ['a result', '11911000 00000005 00000002 7b7d', { type: 'result', sequence: 5, payload: '{}' }],
  ['a last result', '11931000 00000005 00000002 7b7d', { type: 'result', sequence: -5, payload: '{}' }],
  ['a last result whose number is negative already', '11931000 fffffffb 00000002 7b7d', { type: 'result', sequence: -5, payload: '{}' }],
  ['a result after a longer header', '12901000 aaaaaaaa 00000002 7b7d', { type: 'result', sequence: 0, payload: '{}' }],
  ['an error', `11f01000 00000007 000003e9 ${inHex('满')}`, { type: 'error', code: 1001, message: '满' }],
  ['an error without a number', '11f01000 00000002 0001', { type: 'error', code: 0, message: '' }],
  ['a result that is not JSON', '11900000 00000002 7b7d', undefined],
  ['a frame of another kind', '11b01000 00000002 7b7d', undefined],
])('%s is read', (_, frame, expected) => expect(readServerFrame(bytes(frame).buffer)).toEqual(expected))

test.each([
  ['7 bytes', '11901000 000000'],
  ['no room for the size', '11911000 00000005'],
  ['a payload cut short', '11901000 00000003 7b7d'],
])('a frame with %s is refused', (_, frame) => expect(() => readServerFrame(bytes(frame).buffer)).toThrow(RangeError))
