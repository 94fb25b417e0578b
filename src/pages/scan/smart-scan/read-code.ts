/*
 * Sorts a scanned text into one kind by a chain of early returns, and takes from it the code,
 * shop, route or address that goes with that kind. Specific forms are tried before general ones,
 * so moving a check changes how texts that fit several are read.
 */
import { isCardNumber, isCouponCode, withoutPrefix } from '@/shared/counter-codes'
import { plainCode } from '@/shared/format'
import { joinedShop, staffCodeOf } from '@/utils/scanned-code'

type SmartCode =
  | { type: 'write-off' | 'coupon' | 'card' | 'staff'; code: string }
  | { type: 'payment'; shop?: string }
  | { type: 'join'; shop: string }
  | { type: 'page'; route: string }
  | { type: 'link'; url: string }
  | { type: 'nothing' | 'unknown' }

/** Each kind in its turn: the first that fits decides, so eight digits are a write-off and never a shop. */
export function readSmartCode(text: string): SmartCode {
  if (/^\d{8}$/.test(plainCode(text)) || text.includes('verify_code=')) return { type: 'write-off', code: /verify_code=(\d+)/.exec(text)?.[1] ?? plainCode(text) }
  if (text.startsWith('COUPON:') || isCouponCode(text)) return { type: 'coupon', code: withoutPrefix(text) }
  if (isCardNumber(text)) return { type: 'card', code: text }
  // Comes before the payment check, since a staff link may hold `/pay/` too.
  const staffCode = staffCodeOf(text)
  if (staffCode !== undefined) return { type: 'staff', code: staffCode }
  if (text.startsWith('dyfo://pay') || text.includes('/pay/')) return { type: 'payment', shop: /\/pay\/(\d+)/.exec(text)?.[1] ?? /business_id=(\d+)/.exec(text)?.[1] }
  if (text.startsWith('dyfo://page/')) return { type: 'page', route: text.slice('dyfo://page'.length) }
  // Join addresses may begin with https, so they must be tried before plain links.
  const joins = joinedShop(text)
  if (joins) return { type: 'join', shop: joins }
  if (/^https?:\/\//.test(text)) return { type: 'link', url: text }
  if (text.startsWith('dyfo://')) return { type: 'nothing' }
  return /^\d+$/.test(text) ? { type: 'payment', shop: text } : { type: 'unknown' }
}
