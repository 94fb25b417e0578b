import { request } from './request'
import { simulate } from './simulation'

/** As the backend made them; nobody on the way reads them. */
export interface PayParams {
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
  /** Whom the payer deals with in WeChat; a simulated payment knows nobody. */
  appId?: string
  /** Where one asks what became of it. */
  outcomeUrl?: string
}

/** What WeChat's own browser gives to its pages. */
interface Bridge { invoke: (name: string, params: object, done: (result: { err_msg: string }) => void) => void }
declare global { interface Window { WeixinJSBridge?: Bridge } }

const TRIES = 3

/**
 * Opens WeChat's payment sheet. Done when the sum was paid; otherwise it fails with "requestPayment:fail", and "cancel" when the user closed it,
 * or, where the money went and nothing came of it, with the backend's words for the payer.
 */
export async function requestPayment(params: PayParams): Promise<void> {
  if (!params.appId) return simulatePayment(params)
  const said = await openSheet(params)
  if (said.endsWith(':cancel')) throw 'requestPayment:fail cancel'
  const isPaid = said.endsWith(':ok')
  // The sheet is no proof either way: an order that was paid already fails there. Where nobody knows better, it is believed.
  const { data } = await tellBackend<{ data?: { paid: boolean; why?: string } }>(params.outcomeUrl!, { paySign: params.paySign, result_code: isPaid ? 'SUCCESS' : 'FAIL' }) ?? {}
  if (data?.why) throw data.why
  if (!data?.paid && !isPaid) throw 'requestPayment:fail'
}

async function openSheet({ outcomeUrl: _, ...params }: PayParams): Promise<string> {
  const bridge = window.WeixinJSBridge ?? await new Promise<Bridge>(resolve => {
    document.addEventListener('WeixinJSBridgeReady', () => resolve(window.WeixinJSBridge!), { once: true })
  })
  return new Promise(resolve => bridge.invoke('getBrandWCPayRequest', params, ({ err_msg }) => resolve(err_msg)))
}

async function simulatePayment(params: PayParams) {
  const order = new URLSearchParams(params.package)
  const sum = (Number(order.get('total_fee')) / 100).toFixed(2)
  const outcome = await simulate('微信支付', { paid: `支付 ¥${sum}`, cancelled: '取消支付', failed: '支付失败' }, 'cancelled', { 金额: `¥${sum}` })
  if (outcome === 'cancelled') throw 'requestPayment:fail cancel'
  const reply = await tellBackend<{ status?: number; msg?: string }>(order.get('notify_url') ?? '', { ...params, result_code: outcome === 'paid' ? 'SUCCESS' : 'FAIL' })
  if (outcome === 'failed' || reply?.status !== 1) throw outcome === 'paid' && reply?.msg || 'requestPayment:fail'
}

/** Tries again where the connection is gone for a moment, as in a lift, or a proxy doesn't reach the backend. */
async function tellBackend<Reply>(url: string, data: Record<string, unknown>): Promise<Reply | undefined> {
  for (let tried = 0; tried < TRIES; tried++) {
    const reply = await request<Reply>({ url, method: 'POST', data }).catch(() => undefined)
    if (reply && reply.statusCode <= 500) return reply.data
  }
}
