/** What residents pay to shops, as both sides see it. */
import { area, get, post } from '../../core/area'
import { createOrder, listOwnPayments, showOwnPayment } from './checkout'
import { openCode, showCode } from './code'
import { listReceipts, showReceipt, showTotals } from './receipts'

declare module '../../core/calls' { interface Areas { payment: typeof paymentAnswers } }
export const paymentAnswers = area({
  paymentCreateOrder: post(createOrder),
  paymentDetail: get(showOwnPayment),
  paymentMyOrders: get(listOwnPayments),

  merchantPaymentStats: get(showTotals),
  paymentList: get(listReceipts),
  paymentRecordDetail: get('/:id', showReceipt),
  onboardingQrcode: get(showCode),
  merchantPaymentQrcode: get(showCode),
}, { 'GET /pay/:id': openCode })
