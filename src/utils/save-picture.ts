/** Pictures that users keep or pass on: posters, and the codes on them. */
import { saveToAlbum } from '@/platform/album'
import { exportDrawing, loadPicture, newCanvas } from '@/platform/canvas'
import { mediaUrl } from './media'
import { ui } from './ui'

const CODE_SIDE = 600

/** Puts a picture into the phone's album and says `done`; what went to the downloads is only said to be saved. Nothing when the user gave up. */
export async function savePicture(picture: Blob, name: string, done = '已保存到相册'): Promise<true | undefined> {
  const place = await saveToAlbum(picture, `${name}.png`)
  // Whoever presses long on it hears from the phone what became of it.
  if (place === 'album' || place === 'downloads') ui.showToast(place === 'album' ? done : '已保存', { icon: 'success' })
  return place && true
}

/** A QR code as PNG, whatever it came as: albums show no SVG. Fails with what is to be said. */
export async function codePicture(address: string): Promise<Blob> {
  const picture = await loadPicture(mediaUrl(address)).catch(() => { throw '下载失败' })
  const canvas = newCanvas(CODE_SIDE, CODE_SIDE)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, CODE_SIDE, CODE_SIDE)
  pen.drawImage(picture, 0, 0, CODE_SIDE, CODE_SIDE)
  return exportDrawing(canvas)
}
