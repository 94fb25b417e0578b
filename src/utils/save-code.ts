import { exportDrawing, loadPicture, newCanvas, saveToAlbum } from '@/platform/canvas'
import { mediaUrl } from './media'

const SIDE = 600

/** Puts a QR code into the phone's album, as PNG whatever it came as: albums show no SVG. Fails with what is to be said. */
export async function saveCode(address: string, name: string): Promise<true> {
  const picture = await loadPicture(mediaUrl(address)).catch(() => { throw '下载失败' })
  try {
    const canvas = newCanvas(SIDE, SIDE)
    const pen = canvas.getContext('2d')!
    pen.fillStyle = 'white'
    pen.fillRect(0, 0, SIDE, SIDE)
    pen.drawImage(picture, 0, 0, SIDE, SIDE)
    saveToAlbum(await exportDrawing(canvas), `${name}.png`)
    return true
  } catch {
    throw '保存失败'
  }
}
