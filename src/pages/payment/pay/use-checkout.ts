import { useAction } from '@/composables/action'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import type { PayParams } from '@/platform/wechat-pay'
import { apiEndpoints } from '@/shared/endpoints'
import type { Fen, Yuan } from '@/types/numbers'
import { apiGet, apiPost } from '@/utils/api'
import { askPayer, payOrder } from '@/utils/identity/payer'
import { succeeded } from '@/utils/reply'

interface PaymentOrder {
  business_id: string
  sub_mch_id: string
  /** Before anything is taken off. */
  amount: Fen
  coupon_id: number | string | null
  cash_deduct: Yuan
  /** What it is for; none for anything else. */
  order_ids: string[]
}

/** The order as the backend made it. Without anything to pay it is settled already. */
type Opened = { order_id: number; /** What is charged. */ final_amount: Fen } & (PayParams | { paid: true })

interface Begun { wanted: string; shop: string; order: Opened; at: number }

const BEGUN = 'begun_payment'
/** Later, nobody stands at the counter any more. */
const FORGOTTEN_AFTER = 15 * 60000

/** What became of the payment that was begun last at this shop; a reload doesn't forget it. */
async function lastBegun(shop: string): Promise<Begun | undefined> {
  const begun = getStorage<Begun>(BEGUN)
  if (begun?.shop !== shop || Date.now() - begun.at > FORGOTTEN_AFTER) return undefined
  const { data } = await apiGet(apiEndpoints.paymentDetail, { order_id: begun.order.order_id })
  if (data?.status === 'success') return { ...begun, order: { ...begun.order, paid: true } }
  return data?.status === 'pending' ? begun : undefined
}

async function openOrder(order: PaymentOrder & { openid: string }, onRefused: () => void): Promise<Opened> {
  const wanted = JSON.stringify(order)
  const begun = await lastBegun(order.business_id)
  if (begun?.wanted === wanted) return begun.order
  const reply = await apiPost(apiEndpoints.paymentCreateOrder, { ...order })
  if (!succeeded(reply) || !reply.data) {
    onRefused()
    throw reply.msg || '下单失败'
  }
  setStorage(BEGUN, { wanted, shop: order.business_id, order: reply.data, at: Date.now() } satisfies Begun)
  return reply.data
}

/** One payment has one order: whoever closes the sheet, loses a reply or taps twice pays the same one, until sum, coupon or deduction change. */
export function useCheckout(onPaid: (finalAmount: number) => void, onRefused: () => void) {
  function finish({ final_amount }: Opened) {
    removeStorage(BEGUN)
    onPaid(final_amount)
  }

  const { run: pay, busy: paying } = useAction({
    /** What coupon and balance cover needs no WeChat. */
    async run(order: PaymentOrder, isCovered: boolean) {
      const openid = isCovered ? '' : await askPayer()
      if (openid === undefined) return
      const opened = await openOrder({ ...order, openid }, onRefused)
      if (!('paid' in opened) && !await payOrder(opened, { cancelled: '支付已取消', failed: '支付失败，请重试' })) return
      finish(opened)
      return true as const
    },
    failure: '支付失败，请重试',
  })

  /** After a reload the payment may have been made already. */
  async function resume(shop: string) {
    const begun = await lastBegun(shop).catch(() => undefined)
    if (begun && 'paid' in begun.order) finish(begun.order)
  }
  return { pay, paying, resume }
}
