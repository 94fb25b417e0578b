/** Codes on the screen, read as another phone's camera reads them. */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

const engine = readFileSync(createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm'))
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(engine).buffer } })

/** `shades` are the greys of a square picture, pixel by pixel. */
export async function codeIn(shades: number[]): Promise<string | undefined> {
  const size = Math.sqrt(shades.length)
  const data = Uint8ClampedArray.from(shades.flatMap(shade => [shade, shade, shade, 255]))
  const [code] = await readBarcodes({ data, width: size, height: size, colorSpace: 'srgb' } as ImageData)
  return code?.text
}
