/** What the shop has of the operator: its plan, its uses of the AI, and whether it may be paid through the app. */
import { aiQuotas } from '../../../../src/shared/ai-quotas'
import { quotaOf } from '../../../billing/ai-usage/quota'
import { PACK, quotaKeys } from '../../../billing/ai-usage/scenes'
import { operatorOrders } from '../../../billing/operator-orders/tables'
import { dayOf } from '../../../core/town-time'
import { paymentApplications } from '../../../onboarding/applications/tables'
import { money } from '../ability'
import { partnerOf } from '../named'
import type { Asked } from '../question'
import { dayText } from '../takings/days'
import { type State, tellFacts } from './state'

function tellPlan(asked: Asked): string | undefined {
  const { store, shop } = asked
  const plan = store.first(operatorOrders, { shopId: shop.id, item: 'plan', state: 'success' }, '-id')
  if (!plan) return undefined
  const day = dayText(dayOf(plan.paidAt ?? plan.createdAt))
  return `${tellFacts(asked, [
    [/到期|过期|多久|还能用|续/, '哪天到期App里没有记'], [/./, `${plan.name}是${day}买的`], [/多少|几|贵/, `买的时候付了${money(plan.amount)}`],
  ])}续费和到期的事，问${partnerOf(store, shop)}。`
}

/** Of each kind by itself: they are bought apart, and one doesn't help another. */
export function tellQuota({ store, shop: { id: shopId }, said: { about } }: Asked): string {
  const left = (quota: typeof quotaKeys[number]) => quotaOf(store, shopId, quota)
  const [named, ...others] = quotaKeys.filter(quota => about.toUpperCase().includes(aiQuotas[quota].name))
  if (others.length) return `${[named, ...others].map(quota => `${aiQuotas[quota].name}还剩${left(quota).remaining}次`).join('，')}。用完了，在“AI消费明细”里买加量包。`
  if (!named && about.includes('加量包')) {
    const bought = quotaKeys.map(quota => ({ name: aiQuotas[quota].name, ...left(quota) })).filter(({ remaining, planLeft }) => remaining > planLeft)
    return bought.length ? `还没用完，加量包里剩：${bought.map(({ name, remaining, planLeft }) => `${name}${remaining - planLeft}次`).join('，')}。` : '加量包里没有剩的次数了。'
  }
  const isSpent = /用了/.test(about)
  if (!named && /AI|额度/i.test(about) && !/问你/.test(about)) return `这个月${isSpent ? '用了' : '还剩'}：${quotaKeys.map(quota => `${aiQuotas[quota].name}${left(quota)[isSpent ? 'used' : 'remaining']}次`).join('，')}。用完了，在“AI消费明细”里买加量包。`
  const quota = named ?? 'ai_chat'
  const { remaining, used, planLeft } = left(quota)
  const { name, packPrice } = aiQuotas[quota]
  const packs = remaining > planLeft ? `：套餐里${planLeft}次，加量包${remaining - planLeft}次` : ''
  return `${named ? `${name}还剩${remaining}次` : `还能问我${remaining}次，答不上来的不算`}${packs}，这个月用了${used}次。用完了，在“AI消费明细”里买加量包，${PACK}次${packPrice}元；套餐里的次数下个月重新算。`
}

function tellApplication({ store, shop }: Asked): string {
  const last = store.first(paymentApplications, { shopId: shop.id }, '-id')
  if (!last) return '还没有交过开通收款的申请。在商户中心点“收款码”，再点“申请开通收款码”。'
  const day = dayText(dayOf(last.decidedAt ?? last.at))
  return { pending: `还在审核，申请是${day}交的。通过以前先收现金。`, approved: `通过了，${day}开通的，收款码可以用。`, rejected: `没有通过，${day}退回的${last.reason ? `，原因是“${last.reason}”` : ''}。改好后在商户中心的“收款码”里再交一次。` }[last.standing]
}

const payment = { success: '付过了', pending: '还没付', closed: '没付，已经关闭了', cancelled: '取消了', fail: '没付成', refunded: '退款了' }

function tellPacks({ store, shop: { id: shopId }, said: { about } }: Asked): string {
  const all = store.all(operatorOrders, { shopId, item: quotaKeys }, { order: '-id' })
  const named = all.filter(({ item }) => about.toUpperCase().includes(aiQuotas[item as typeof quotaKeys[number]].name))
  return all.length ? `${(named.length ? named : all).map(({ name, state, amount, createdAt }) => `${payment[state]}：${name}，${money(amount)}，${dayText(dayOf(createdAt))}下的单`).join('；')}。` : '还没有买过加量包。'
}

export const bought: State[] = [
  { said: /(?:加量|话术|军师|建品)包[^，,]{0,6}(?:付|买|哪天|什么时候|到账)|[买付][^，,]{0,6}加量包(?!.*(?:用|剩))/, tell: tellPacks },
  { said: /(?:专业|基础|旗舰)版(?!多|有什么|和|比)|(?<!AI.{0,6})套餐(?=[^，,]{0,6}(?:到期|过期|买的|续))/, tell: tellPlan },
  { said: new RegExp(`(?:${quotaKeys.map(quota => aiQuotas[quota].name).join('|')}|AI)[^，,]{0,10}(?:几[次条]|多少[次条]|剩|额度|用完|次数)`, 'i'), tell: tellQuota },
  { said: /(?:收款码?|支付)[^，,]{0,4}(?:申请|审核|开通|批)|(?:申请|审核)[^，,]{0,4}收款/, tell: tellApplication },
]
