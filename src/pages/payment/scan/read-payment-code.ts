import { staffCodeOf } from '@/utils/scanned-code'

/** `shop` is absent where a payment code names none. */
export type PaymentCode = { type: 'staff'; code: string } | { type: 'payment'; shop?: string; methods: string[] } | { type: 'unknown' }

const both = ['wechat', 'alipay']

/** Reads what stands on a shop's counter: the town's own codes, links of its payment service at `host`, or a shop's number. */
export function readPaymentCode(text: string, host: string): PaymentCode {
  const code = staffCodeOf(text)
  if (code !== undefined) return { type: 'staff', code }
  if (text.startsWith('dyfo://')) {
    return { type: 'payment', shop: /business_id=(\d+)/.exec(text)?.[1], methods: /methods=([\w,]+)/.exec(text)?.[1].split(',') ?? both }
  }
  if (text.includes(host)) {
    const named = both.filter(method => text.includes({ wechat: 'wxmch', alipay: 'alimch' }[method]!))
    return { type: 'payment', shop: /\/pay\/(\d+)/.exec(text)?.[1], methods: named.length ? named : both }
  }
  return /^\d+$/.test(text) ? { type: 'payment', shop: text, methods: both } : { type: 'unknown' }
}
