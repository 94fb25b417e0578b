/** Stands in for the mini program's own pages for member cards: what is bought there is paid by WeChat and stands in the backend. */
import { emit } from '@/platform/events'
import { type PayParams, requestPayment } from '@/platform/wechat-pay'
import { apiEndpoints } from '@/shared/endpoints'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { apiGet, apiPost } from '@/utils/api'
import { askPayer } from '@/utils/identity/payer'
import { failureText, listOf, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

export const buyCard = (card_template_id: Id) =>
  pay(openid => apiPost(apiEndpoints.cardPurchase, { card_template_id, openid }, 'member'), '开卡成功，可在我的会员卡中查看')

/** It only knows the card, so it asks for the plan or the sum itself. */
export async function fillCard(card_id: Id) {
  const sum = await askSum(card_id)
  if (sum) await pay(openid => apiPost(apiEndpoints.cardRecharge, { card_id, ...sum, openid }, 'member'), '充值成功')
}

/**
 * Gives the chosen plan or a typed sum; undefined means that nothing is to be ordered.
 */
async function askSum(cardId: Id): Promise<{ plan_id: Id } | { amount: number } | undefined> {
  const cards = await apiGet(apiEndpoints.cardMyCards, {}, 'member').catch(() => undefined)
  // Ids may be numbers or texts, so both sides are compared as text.
  const card = listOf(cards?.data).find(({ id }) => String(id) === String(cardId))
  const plans = card && listOf(
    (await apiGet(apiEndpoints.cardRechargePlans, { business_id: card.business_id }, 'member').catch(() => undefined))?.data,
  )
  if (!plans) return ui.showToast('会员卡加载失败') as undefined
  // The last choice lies one past the plans: with two plans it is index 2, where `plans[2]` finds
  // nothing and the prompt for a sum follows. Without any plan, 0 leads there directly.
  const chosen = plans.length ? await ui.choose('小程序 · 会员卡充值', [...plans.map(({ pay_amount, total_amount }) => `付${pay_amount}元，到账${total_amount}元`), '其他金额']) : 0
  if (chosen === undefined) return undefined
  if (plans[chosen]) return { plan_id: plans[chosen].id }
  const amount = Number(await ui.prompt({ title: '小程序 · 会员卡充值', placeholder: '请输入金额', inputmode: 'decimal' }))
  // An input that isn't a number becomes NaN, which fails this comparison just as 0 and negative
  // sums do.
  return amount > 0 ? { amount } : undefined
}

async function pay(order: (openid: string) => Promise<Reply>, done: string) {
  try {
    const openid = await askPayer()
    if (openid === undefined) return
    const reply = await order(openid) as Reply<{ pay_params?: PayParams }>
    if (!succeeded(reply)) throw reply
    // A rejected payment goes to the catch below, so the toast and `balance_updated` come only
    // after one that went through, or when the reply asks for none.
    if (reply.data?.pay_params) await requestPayment(reply.data.pay_params)
    ui.showToast(done, { icon: 'success' })
    emit('balance_updated')
  } catch (cause) {
    const why = failureText(cause, '支付失败')
    // Cancelling is looked for first, since a text like "requestPayment:fail cancel" fits both
    // tests. Texts that fit neither, such as the backend's own words, are shown as they are.
    ui.showToast(why.includes('cancel') ? '已取消支付' : why.startsWith('requestPayment') ? '支付失败' : why)
  }
}
