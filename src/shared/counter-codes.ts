/** What residents show at a counter. The code of an order is digits; the letters at its beginning tell what another one is. */
import { plainCode } from './format'

export const isCouponCode = (code: string) => /^Q\d{11}$/.test(plainCode(code))
export const isCardNumber = (code: string) => /^MC\d{10}$/.test(plainCode(code))

/** What the QR code of a coupon holds before the coupon's own. */
const COUPON = 'COUPON:'
export const withoutPrefix = (scanned: string) => (scanned.startsWith(COUPON) ? scanned.slice(COUPON.length) : scanned).trim()
