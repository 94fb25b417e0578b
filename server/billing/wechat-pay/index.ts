/**
 * Stands in for WeChat Pay: an order is made here, the phone's simulated sheet says what became of it, and what hangs on it happens.
 *
 *     onPaid('redpackets', ({ store }, { referenceId, amount }) => fillWallet(store, referenceId, amount))
 *     post(call => ({ pay_params: askForPayment(call, 'redpackets', shop.id, amount) }))
 */
import { randomBytes } from 'node:crypto'
import type { Fen } from '../../../src/types/numbers'
import { area, flat } from '../../core/area'
import { type Backend, type Call, refuse } from '../../core/call'
import { type WechatOrder, wechatOrders } from './tables'

const NOTIFY = '/api/wechat-pay/notify'

declare module '../../core/calls' { interface Areas { wechatPay: typeof wechatPay } }
export const wechatPay = area({}, { [`POST ${NOTIFY}`]: noteOutcome })

interface Purpose {
  /** A text says why nothing was charged after all. */
  paid: (backend: Backend, order: WechatOrder) => string | void
  failed: (backend: Backend, order: WechatOrder) => void
}
const purposes = new Map<string, Purpose>()

/** What happens, once, when an order of this purpose was paid, and when its payment failed. Who only closed the sheet may still pay. */
export function onPaid(purpose: string, paid: Purpose['paid'], failed: Purpose['failed'] = () => {}) {
  purposes.set(purpose, { paid, failed })
}

/** The parameters that the phone hands to its payment sheet as they are. */
export function askForPayment(call: Call, purpose: string, referenceId: number, amount: Fen) {
  const order = call.store.add(wechatOrders, { purpose, referenceId, amount, paySign: randomBytes(32).toString('hex') })
  return {
    timeStamp: String(Math.floor(Date.now() / 1000)),
    nonceStr: randomBytes(16).toString('hex'),
    package: String(new URLSearchParams({ prepay_id: String(order.id), total_fee: String(amount), notify_url: call.origin + NOTIFY })),
    signType: 'RSA',
    paySign: order.paySign,
  }
}

/** WeChat tells of a payment until it is heard, so it may come twice. */
function noteOutcome(call: Call<{ paySign: string; result_code?: string }>) {
  const { backend, store } = call
  const order = store.first(wechatOrders, { paySign: call.text('paySign') }) ?? refuse('支付参数有误')
  if (order.paid) return
  const { paid, failed } = purposes.get(order.purpose)!
  if (call.text('result_code') === 'FAIL') return failed(backend, order)
  const why = paid(backend, order)
  // What the purpose has noted about it stays, so this is no refusal.
  if (why) return flat({ status: 0, code: 1, msg: why, message: why })
  store.change(wechatOrders, order.id, { paid: true })
}
