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
  } catch {
    throw '不支持这种图片'
  } finally {
    URL.revokeObjectURL(file)
  }
}

/** A surface that stands on no page. */
export const newCanvas = (width: number, height: number) => Object.assign(document.createElement('canvas'), { width, height })

/** At once: what a browser offers for this without blocking waits until nothing moves on the page, which may take seconds. */
export const exportDrawing = async (canvas: HTMLCanvasElement, type = 'image/png', quality?: number): Promise<Blob> =>
  (await fetch(canvas.toDataURL(type, quality))).blob()
