/** Reads the code in a picture. It runs beside the screen, since a busy picture takes a cheap phone seconds. */
import jsQR from 'jsqr'

export interface CodeQuestion { picture: ImageBitmap; source: 'camera' | 'album' }
/** The text is missing where no code was found. */
export interface CodeAnswer { text?: string; source: CodeQuestion['source'] }

interface Detector { detect(picture: ImageBitmap): Promise<{ rawValue: string }[]> }

/** The browser's own reads bar codes too, but not every browser has it, and not every phone what it needs. */
const { BarcodeDetector } = globalThis as { BarcodeDetector?: new () => Detector }
const detector = BarcodeDetector && new BarcodeDetector()

/** A code that fills the picture is found soonest in a small copy; one in a corner needs a larger one. */
const LONGEST_SIDES = [640, 1280, 2560]

addEventListener('message', async ({ data: { picture, source } }: MessageEvent<CodeQuestion>) => {
  const text = await readCode(picture).catch(error => console.error('[platform] a picture could not be read:', error))
  picture.close()
  postMessage({ text: text || undefined, source } satisfies CodeAnswer)
})

async function readCode(picture: ImageBitmap): Promise<string | undefined> {
  const codes = await detector?.detect(picture).catch(() => undefined)
  return codes ? codes[0]?.rawValue : readQrCode(picture)
}

function readQrCode(picture: ImageBitmap): string | undefined {
  const longest = Math.max(picture.width, picture.height)
  for (const side of LONGEST_SIDES) {
    const scale = Math.min(1, side / longest)
    const text = readAt(scale, picture)
    if (text || scale === 1) return text
  }
}

function readAt(scale: number, picture: ImageBitmap): string | undefined {
  const width = Math.ceil(picture.width * scale)
  const height = Math.ceil(picture.height * scale)
  const pen = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  pen.drawImage(picture, 0, 0, width, height)
  return jsQR(pen.getImageData(0, 0, width, height).data, width, height)?.data
}
