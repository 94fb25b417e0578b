/** Drawings that leave the app as pictures. */

/** Sharp enough for a QR code to be read from the saved picture. */
const DENSITY = 3

export type Pen = CanvasRenderingContext2D

/** Gives the canvas its size and an empty surface; what is drawn counts in the units of this size. */
export function startDrawing(canvas: HTMLCanvasElement, width: number, height: number): Pen {
  canvas.width = width * DENSITY
  canvas.height = height * DENSITY
  const pen = canvas.getContext('2d')!
  pen.scale(DENSITY, DENSITY)
  return pen
}

/** Fetches a picture to draw. Drawn from another server's address, it would forbid the export. */
export async function loadPicture(url: string): Promise<HTMLImageElement> {
  const reply = await fetch(url)
  if (reply.status !== 200) throw '下载失败'
  const file = URL.createObjectURL(await reply.blob())
  const picture = new Image()
  picture.src = file
  try {
    await picture.decode()
    return picture
  } finally {
    URL.revokeObjectURL(file)
  }
}

export function exportDrawing(canvas: HTMLCanvasElement | OffscreenCanvas): Promise<Blob> {
  if (canvas instanceof OffscreenCanvas) return canvas.convertToBlob()
  return new Promise((resolve, reject) => {
    canvas.toBlob(file => file ? resolve(file) : reject('图片生成失败'), 'image/png')
  })
}

/** A browser has no album; the picture goes to the downloads. */
export { saveFile as saveToAlbum } from './download'
