/** A resident buys and fills member cards. They are paid by WeChat; what became of it stands in the backend. */
import { emit } from '@/platform/events'
import type { PayParams } from '@/platform/wechat-pay'
import { apiEndpoints } from '@/shared/endpoints'
import type { Id } from '@/types/id'
import type { Yuan } from '@/types/numbers'
import type { Reply } from '@/types/reply'
import { apiPost } from '@/utils/api'
import { askPayer, payOrder } from '@/utils/identity/payer'
import { failureText, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

/**
 * A price of exactly 0 makes the order free: `pay` then skips `askPayer` and sends the order with
 * an empty openid.
 */
export const buyCard = ({ id: card_template_id, price }: { id: Id; price: Yuan }) =>
  pay(openid => apiPost(apiEndpoints.cardPurchase, { card_template_id, openid }, 'member'), '开卡成功，可在我的会员卡中查看', price === 0)

export const fillCard = (card_id: Id, sum: { plan_id: Id } | { amount: number }) =>
  pay(openid => apiPost(apiEndpoints.cardRecharge, { card_id, ...sum, openid }, 'member'), '充值成功')

let isPaying = false

/** One payment at a time, however often it is tapped. */
async function pay(order: (openid: string) => Promise<Reply>, done: string, isFree = false) {
  if (isPaying) return
  // Set before the first await, so a second tap ends above, even one on another card. `finally`
  // clears it on each way out, the early returns included.
  isPaying = true
  try {
    const openid = isFree ? '' : await askPayer()
    if (openid === undefined) return
    const reply = await order(openid) as Reply<{ pay_params?: PayParams }>
    if (!succeeded(reply)) throw reply
    const params = reply.data?.pay_params
    // A reply without `pay_params` asks for no payment and goes straight to the success toast.
    // With them, a payment that `payOrder` doesn't confirm ends here, before the toast and
    // `balance_updated`.
    if (params && !await payOrder(params, { cancelled: '已取消支付', failed: '支付失败' })) return
    ui.showToast(done, { icon: 'success' })
    emit('balance_updated')
  } catch (cause) {
    ui.showToast(failureText(cause, '支付失败'))
  } finally {
    isPaying = false
  }
}
