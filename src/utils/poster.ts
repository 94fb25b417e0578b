/** What posters are drawn with. A poster is 300 wide, and its parts stand in its middle unless they say otherwise. */
import { loadPicture, type Pen } from '@/platform/canvas'
import { logger } from './log'
import { mediaUrl } from './media'

export type { Pen }

export const POSTER_WIDTH = 300
const MIDDLE = POSTER_WIDTH / 2

const font = (size: number) => `${size}px -apple-system, 'PingFang SC', 'Noto Sans CJK SC', 'Microsoft YaHei', system-ui, sans-serif`

export function write(pen: Pen, text: string, baseline: number, size: number, colour: string, x = MIDDLE, align: CanvasTextAlign = 'center') {
  pen.font = font(size)
  pen.fillStyle = colour
  pen.textAlign = align
  pen.fillText(text, x, baseline)
}

export function widthOf(pen: Pen, text: string, size: number): number {
  pen.font = font(size)
  return pen.measureText(text).width || text.length * 6
}

/** A line from side to side. */
export function rule(pen: Pen, y: number, side: number, width: number, colour: string) {
  pen.beginPath()
  pen.moveTo(side, y)
  pen.lineTo(POSTER_WIDTH - side, y)
  pen.strokeStyle = colour
  pen.lineWidth = width
  pen.stroke()
}

/** A ground that goes from one colour to the next, from top to bottom. */
export function fillGround(pen: Pen, height: number, colours: string[]) {
  const ground = pen.createLinearGradient(0, 0, 0, height)
  colours.forEach((colour, index) => ground.addColorStop(index / (colours.length - 1), colour))
  pen.fillStyle = ground
  pen.fillRect(0, 0, POSTER_WIDTH, height)
}

/** A picture within a ring; without one the circle is filled with `empty`. */
export function drawRound(pen: Pen, centre: number, radius: number, picture: CanvasImageSource | undefined, ring: { colour: string; width: number; empty: string }) {
  pen.beginPath()
  pen.arc(MIDDLE, centre, radius, 0, 2 * Math.PI)
  if (!picture) {
    pen.fillStyle = ring.empty
    return pen.fill()
  }
  pen.save()
  pen.clip()
  pen.drawImage(picture, MIDDLE - radius, centre - radius, 2 * radius, 2 * radius)
  pen.restore()
  pen.strokeStyle = ring.colour
  pen.lineWidth = ring.width
  pen.stroke()
}

/** The QR code of a text on a white plate, with the quiet edge that scanners ask for. */
export async function drawQrCode(pen: Pen, text: string, x: number, y: number, size: number) {
  const { encode } = await import('uqr')
  const { data, size: modules } = encode(text, { border: 4 })
  const side = size / modules
  pen.fillStyle = 'white'
  pen.fillRect(x, y, size, size)
  pen.fillStyle = 'black'
  data.forEach((row, line) => row.forEach((isDark, column) => {
    // A little wider, so that no light line remains between two.
    if (isDark) pen.fillRect(x + column * side, y + line * side, side + 0.1, side + 0.1)
  }))
}

/** A picture that doesn't come leaves its place empty; the poster goes on without it. */
export async function posterPicture(address: string | undefined) {
  try {
    return address ? await loadPicture(mediaUrl(address)) : undefined
  } catch (error) {
    logger('utils/poster').warn('海报图片下载失败:', error)
  }
}
