import { renderSVG } from 'uqr'

/** A link. Longer ones are hard to scan, and take long to draw. */
const LONGEST = 500

/** The text as a QR code, with the quiet edge that scanners need; nothing when it is empty or too long for one. */
export function drawQrCode(text: string): string | undefined {
  if (!text || text.length > LONGEST) return undefined
  try {
    // A canvas draws only pictures that say how large they are.
    return renderSVG(text, { ecc: 'M', border: 2 }).replace('<svg ', '<svg width="440" height="440" ')
  } catch {
    return undefined
  }
}
