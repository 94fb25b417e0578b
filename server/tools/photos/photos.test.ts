import { readFileSync } from 'node:fs'
import { decode, encode } from 'jpeg-js'
import { expect, test } from 'vitest'
import { photoName } from '.'

const sample = (name: string) => readFileSync(new URL(`samples/${name}.jpg`, import.meta.url))

/** As a phone sends it: half the size, and squeezed hard. */
function compressed(photo: Buffer) {
  const { width, height, data } = decode(photo)
  const half = { width: width >> 1, height: height >> 1, data: Buffer.alloc((width >> 1) * (height >> 1) * 4) }
  for (let y = 0; y < half.height; y++) {
    for (let x = 0; x < half.width; x++) data.copy(half.data, (y * half.width + x) * 4, (y * 2 * width + x * 2) * 4, (y * 2 * width + x * 2) * 4 + 4)
  }
  return encode(half, 40).data
}

test('a sample photo is known again after a phone has made it smaller, and nothing else is', () => {
  const menu = sample('menu')
  expect(photoName(menu)).toBe('menu')
  expect(photoName(compressed(menu))).toBe('menu')
  expect(photoName(compressed(sample('shelf')))).toBe('shelf')

  const other = decode(menu)
  other.data.reverse()
  expect(photoName(encode(other, 80).data)).toBeUndefined()
  expect(photoName(encode({ width: 8, height: 8, data: Buffer.alloc(256, 255) }, 80).data)).toBeUndefined()
  expect(photoName(menu.subarray(0, 2000))).toBeUndefined()
  expect(photoName(Buffer.from('a text named .jpg'))).toBeUndefined()
})
