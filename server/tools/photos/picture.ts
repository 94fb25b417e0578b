/** Photos as the reader looks at them. */
import { inflateSync } from 'node:zlib'
import jpeg from 'jpeg-js'
import { PNG } from 'pngjs'

export interface Picture { width: number; height: number; /** Four bytes a pixel. */ data: Uint8Array }

/** Phones make photos small; a file may claim far more. */
const MOST_MEGAPIXELS = 16
/** No print fits on a thin strip, and made smaller nothing is left of it. */
const LEAST_SIDE = 50
const MOST_BYTES_A_PIXEL = 8
const PNG_SIGN = [0x89, 0x50, 0x4e, 0x47]

const isPng = (photo: Uint8Array) => PNG_SIGN.every((byte, at) => photo[at] === byte)
/** Phones send JPEG, and small screenshots as the PNG that they were. */
export const isPhoto = (file: Uint8Array) => file[0] === 0xff && file[1] === 0xd8 || isPng(file)

/** Nothing where the file is broken, or far larger or smaller than any phone sends. */
export function decode(photo: Uint8Array): Picture | undefined {
  try {
    const picture = isPng(photo) ? decodePng(photo) : jpeg.decode(photo, { useTArray: true, maxResolutionInMP: MOST_MEGAPIXELS, maxMemoryUsageInMB: 512 })
    return picture && Math.min(picture.width, picture.height) >= LEAST_SIDE ? picture : undefined
  } catch {
    return undefined
  }
}

function decodePng(photo: Uint8Array): Picture | undefined {
  const file = Buffer.from(photo.buffer, photo.byteOffset, photo.byteLength)
  return claimsTooMuch(file) ? undefined : PNG.sync.read(file)
}

/** Its reader believes the last of several heads, and unpacks whatever an interlaced file holds: two megabytes may become gigabytes. */
function claimsTooMuch(png: Buffer): boolean {
  const packed: Buffer[] = []
  for (let at = 8, length; at + 12 <= png.length; at += 12 + length) {
    length = png.readUInt32BE(at)
    const body = png.subarray(at + 8, at + 8 + length)
    const name = png.toString('latin1', at + 4, at + 8)
    if (name === 'IHDR' && (at > 8 || body.readUInt32BE(0) * body.readUInt32BE(4) > MOST_MEGAPIXELS * 1e6)) return true
    if (name === 'IDAT') packed.push(body)
  }
  const isInterlaced = png[28] !== 0
  // Throws when there is more.
  if (isInterlaced) inflateSync(Buffer.concat(packed), { maxOutputLength: MOST_BYTES_A_PIXEL * MOST_MEGAPIXELS * 1e6 })
  return false
}

/** Clockwise, by quarters. */
export function turned({ width, height, data }: Picture, quarters: number): Picture {
  const pixels = new Uint32Array(data.buffer, data.byteOffset, width * height)
  const result = new Uint32Array(pixels.length)
  const placeOf = [
    (x: number, y: number) => y * width + x,
    (x: number, y: number) => x * height + height - 1 - y,
    (x: number, y: number) => pixels.length - 1 - y * width - x,
    (x: number, y: number) => (width - 1 - x) * height + y,
  ][quarters]
  for (let y = 0, at = 0; y < height; y++) for (let x = 0; x < width; x++, at++) result[placeOf(x, y)] = pixels[at]
  const lies = quarters % 2 > 0
  return { width: lies ? height : width, height: lies ? width : height, data: new Uint8Array(result.buffer) }
}

/** As through a red glass: red seals and the red marks that people write across a copy vanish, and blue labels turn dark. */
export function throughRed({ width, height, data }: Picture): Picture {
  const grey = new Uint8Array(data)
  for (let at = 0; at < grey.length; at += 4) grey[at + 1] = grey[at + 2] = grey[at]
  return { width, height, data: grey }
}
