/**
 * Stands in for WeChat Pay: an order is made here, the phone's simulated sheet says that it was paid, and what hangs on it happens.
 *
 *     onPaid('redpackets', ({ store }, { referenceId, amount }) => fillWallet(store, referenceId, amount))
 *     post(call => ({ pay_params: askForPayment(call, 'redpackets', shop.id, amount) }))
 */
import { randomBytes } from 'node:crypto'
import { area } from '../area'
import { refuse, type Backend, type Call } from '../call'
import { wechatOrders, type WechatOrder } from './tables'

const NOTIFY = '/api/wechat-pay/notify'

export const wechatPay = area({}, { [`POST ${NOTIFY}`]: notePaid })

type Settle = (backend: Backend, order: WechatOrder) => void
const purposes = new Map<string, Settle>()

/** What happens, once, when an order of this purpose was paid. */
export function onPaid(purpose: string, settle: Settle) {
  purposes.set(purpose, settle)
}

/** The parameters that the phone hands to its payment sheet as they are. */
export function askForPayment(call: Call, purpose: string, referenceId: number, amount: number) {
  const order = call.store.add(wechatOrders, { purpose, referenceId, amount, paySign: randomBytes(32).toString('hex') })
  const notify_url = new URL(NOTIFY, call.context.req.url).href
  return {
    timeStamp: String(Math.floor(Date.now() / 1000)),
    nonceStr: randomBytes(16).toString('hex'),
    package: String(new URLSearchParams({ prepay_id: String(order.id), total_fee: String(amount), notify_url })),
    signType: 'RSA',
    paySign: order.paySign,
  }
}

/** WeChat tells of a payment until it is heard, so it may come twice. */
function notePaid(call: Call) {
  const order = call.store.first(wechatOrders, { paySign: call.text('paySign') }) ?? refuse('支付参数有误')
  if (order.paid) return
  call.store.change(wechatOrders, order.id, { paid: true })
  purposes.get(order.purpose)!(call.backend, order)
}
