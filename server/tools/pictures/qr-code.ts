import { renderSVG } from 'uqr'

/** The text as a QR code, with the quiet edge that scanners need; nothing when it is empty or too long for one. */
export function drawQrCode(text: string): string | undefined {
  if (!text) return undefined
  try {
    // A canvas draws only pictures that say how large they are.
    return renderSVG(text, { ecc: 'M', border: 2 }).replace('<svg ', '<svg width="440" height="440" ')
  } catch {
    return undefined
  }
}
