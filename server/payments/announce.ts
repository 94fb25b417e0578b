import type { PaymentNotice } from '../../src/types/payment'
import type { Backend } from '../call'
import { yuan } from '../money/amounts'

/** Tells the shop's phones that it was paid; gives how many there are. */
export function announcePayment({ sockets }: Backend, shopId: number, { amount, channel }: { amount: number; channel: 'wechat' | 'alipay' }) {
  return sockets.toShop(shopId, 'payment_received', { amount: yuan(amount), channel } satisfies PaymentNotice)
}
