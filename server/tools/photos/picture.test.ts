import { deflateSync } from 'node:zlib'
import jpeg from 'jpeg-js'
import { PNG } from 'pngjs'
import { expect, test, vi } from 'vitest'
import { decode } from './picture'

const part = (name: string, body: Buffer) => {
  const length = Buffer.alloc(4)
  length.writeUInt32BE(body.length)
  return Buffer.concat([length, Buffer.from(name), body, Buffer.alloc(4)])
}
function head(side: number, isInterlaced = 0) {
  const body = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, isInterlaced])
  for (const at of [0, 4]) body.writeUInt32BE(side, at)
  return part('IHDR', body)
}
const pixels = (size: number) => part('IDAT', deflateSync(Buffer.alloc(size)))

test.each([
  ['says that it is large', false, [head(20_000), pixels(100)]],
  ['says it in a second head', false, [head(100), head(20_000), pixels(100)]],
  ['unpacks to far more than it says', false, [head(100, 1), pixels(130e6)]],
  ['is a photo', true, [head(100, 1), pixels(30_100)]],
])('a small file that %s', (_, isRead, parts) => {
  const read = vi.spyOn(PNG.sync, 'read')
  decode(Buffer.concat([Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'), ...parts]))
  expect(read).toHaveBeenCalledTimes(Number(isRead))
  read.mockRestore()
})

test.each([[3000, 49, false], [49, 3000, false], [50, 50, true]])('a picture of %i × %i: %s', (width, height, isOne) => {
  const { data } = jpeg.encode({ width, height, data: Buffer.alloc(width * height * 4) }, 50)
  expect(Boolean(decode(data))).toBe(isOne)
})
