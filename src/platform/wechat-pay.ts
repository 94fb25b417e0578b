import { request } from './request'
import { simulate } from './simulation'

/** As the backend made them; nobody on the way reads them. */
export interface PayParams { timeStamp: string; nonceStr: string; package: string; signType: string; paySign: string }

const TRIES = 3

/** Opens WeChat's payment sheet. Done when the sum was paid; otherwise it fails with a text, which says "cancel" when the user closed it. */
export async function requestPayment(params: PayParams): Promise<void> {
  const order = new URLSearchParams(params.package)
  const sum = (Number(order.get('total_fee')) / 100).toFixed(2)
  const outcome = await simulate('微信支付', { paid: `支付 ¥${sum}`, cancelled: '取消支付', failed: '支付失败' }, 'cancelled', { 金额: `¥${sum}` })
  if (outcome === 'cancelled') throw 'requestPayment:fail cancel'
  const result_code = outcome === 'paid' ? 'SUCCESS' : 'FAIL'
  const isHeard = await tellBackend(order.get('notify_url') ?? '', { ...params, result_code })
  if (outcome === 'failed' || !isHeard) throw 'requestPayment:fail'
}

/** In real life WeChat does this, and goes on until it is heard. */
async function tellBackend(url: string, data: PayParams & { result_code: 'SUCCESS' | 'FAIL' }): Promise<boolean> {
  for (let tried = 0; tried < TRIES; tried++) {
    const reply = await request<{ status?: number }>({ url, method: 'POST', data: { ...data } }).catch(() => undefined)
    if (reply) return reply.data?.status === 1
  }
  return false
}
