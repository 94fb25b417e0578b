import type { Fen, ShopId } from '../../../src/types/numbers'
import type { PaymentNotice } from '../../../src/types/payment'
import { inYuan } from '../../billing/money/amounts'
import type { Backend } from '../../core/call'

/** Tells the shop's phones that it was paid; gives how many there are. */
export function announcePayment({ sockets }: Backend, shopId: ShopId, { amount, ...notice }: Omit<PaymentNotice, 'amount'> & { amount: Fen }) {
  return sockets.toShop(shopId, 'payment_received', { amount: inYuan(amount), ...notice } satisfies PaymentNotice)
}
