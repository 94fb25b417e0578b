/** Reads the code in a picture. It runs beside the screen, since a busy picture takes a cheap phone seconds. */
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import engine from 'zxing-wasm/reader/zxing_reader.wasm?url'

export interface CodeQuestion { picture: ImageBitmap; source: 'camera' | 'album' }
/** The text is missing where no code was found. */
export interface CodeAnswer { text?: string; source: CodeQuestion['source'] }

interface Detector { detect(picture: ImageBitmap): Promise<{ rawValue: string }[]> }

/** Not every browser has a reader of its own, and not every phone what that needs. */
const { BarcodeDetector } = globalThis as { BarcodeDetector?: new () => Detector }
const detector = BarcodeDetector && new BarcodeDetector()

/** Left alone it would fetch its engine from a server elsewhere. */
const load = () => prepareZXingModule({ overrides: { locateFile: () => engine }, fireImmediately: true })
let loaded = detector ? undefined : load()

/** Larger pictures only take longer. */
const LONGEST_SIDE = 1600

addEventListener('message', async ({ data: { picture, source } }: MessageEvent<CodeQuestion>) => {
  try {
    const codes = await detector?.detect(picture).catch(() => undefined)
    const text = codes ? codes[0]?.rawValue : await readCode(picture)
    postMessage({ text: text || undefined, source } satisfies CodeAnswer)
  } catch (error) {
    // Outside of the promise the scanner hears of it.
    setTimeout(() => { throw error })
  }
  picture.close()
})

async function readCode(picture: ImageBitmap): Promise<string | undefined> {
  await (loaded ??= load())
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height))
  const [width, height] = [picture.width, picture.height].map(side => Math.ceil(side * scale))
  const pen = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  pen.drawImage(picture, 0, 0, width, height)
  const [code] = await readBarcodes(pen.getImageData(0, 0, width, height), { formats: ['QRCode', 'EANUPC', 'Code128'], maxNumberOfSymbols: 1 })
  return code?.text
}
