/** A resident's own cards: what they hold, and what they buy in the mini program. */
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId, Yuan } from '../../../src/types/numbers'
import { askForPayment, onPaid, type Payer } from '../../billing/wechat-pay'
import { isClosed, refuseClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { refuseDeleted } from '../../identity/accounts/deleted'
import { announcePayment } from '../../sales/payments/announce'
import { cardText } from '../../sales/payments/in-words'
import { letJoin } from '../members/joining'
import { planRecord, plansOf } from '../recharge-plans'
import { issueCard, rechargeCard } from './holding'
import { cardRecord, standingOf } from './record'
import { cardOrders, cards, type CardTemplate, cardTemplates } from './tables'
import { cardKindsOf, isOffered } from './trades'

/** Those that can be used now come first. */
export function listOwn({ store, member }: Call) {
  const list = store.all(cards, { memberId: member.id }, { order: '-id' }).map(card => {
    const { status, text } = standingOf(card)
    const shop = store.find(shops, card.shopId)
    // It can be used still, where somebody is there.
    const is_closed = status === 1 && isClosed(store, card.shopId)
    return { ...cardRecord(store, card), status, status_name: is_closed ? '已停业' : text, is_closed, business_id: card.shopId, business_name: shop?.name ?? '', business_logo: shop?.logo ?? '' }
  })
  return { list: [...list.filter(({ status }) => status === 1), ...list.filter(({ status }) => status !== 1)] }
}

/** Its QR code holds the number alone. */
export function showCode(call: Call<{ card_no: string }>) {
  const { number } = call.store.first(cards, { number: call.text('card_no'), memberId: call.member.id }) ?? refuse('会员卡不存在')
  return { qrcode: `/media/qr.svg?text=${number}` }
}

/** They get what they were shown, even when the merchant changes it or takes it away while they pay. */
export function buyCard(call: Call<{ card_template_id?: Id; template_id?: Id } & Payer>) {
  const { store, resident } = call
  const template = store.find(cardTemplates, call.number('card_template_id', 'template_id'))
  if (!template || !isOffered(store, template)) refuse('该会员卡已下架')
  // What costs nothing would be taken without end.
  if (!template.price && store.has(cards, { memberId: resident.id, templateId: template.id })) refuse('您已领取过该会员卡')
  if (!template.price) return { card_no: handOver(store, template, resident.id, 0) }
  const { id } = store.add(cardOrders, { memberId: resident.id, template })
  return { pay_params: askForPayment(call, 'card', id, template.price, template.shopId) }
}

onPaid('card', (backend, { referenceId, amount }) => {
  const { store } = backend
  const { template, memberId } = store.find(cardOrders, referenceId)!
  refuseClosed(store, template!.shopId)
  refuseDeleted(store, memberId)
  handOver(store, template!, memberId, amount)
  announcePayment(backend, template!.shopId, { amount, channel: 'wechat', about: cardText('sale', template!) })
})

/** Whoever has a shop's card belongs to the shop. */
function handOver(store: Store, template: CardTemplate, memberId: MemberId, paid: number): string {
  letJoin(store, template.shopId, memberId)
  return issueCard(store, template, { memberId, paid, method: 'wechat' }).number
}

/** Only where cards are still sold that can be filled. */
const openPlans = (store: Store, shopId = 0) => cardKindsOf(store.find(shops, shopId)).includes(1) ? plansOf(store, shopId, { enabled: true }) : []

export const listPlans = (call: Call<{ business_id?: ShopId | string }>) => ({ list: openPlans(call.store, call.number('business_id')).map(planRecord) })

/** By one of the shop's plans, with its gift, or with any sum. */
export function fillCard(call: Call<{ card_id: Id; plan_id?: Id; amount?: Yuan } & Payer>) {
  const { store, resident } = call
  const card = store.first(cards, { id: call.number('card_id'), memberId: resident.id, kind: 1 }) ?? refuse('储值卡不存在')
  const { id: cardId, shopId } = card
  const { status, text } = standingOf(card)
  if (status !== 1) refuse(`该卡${text}`)
  if (!cardKindsOf(store.find(shops, shopId)).includes(1)) refuse('该商家已不再提供储值卡充值')
  const planId = call.number('plan_id')
  const plan = planId ? openPlans(store, shopId).find(({ id }) => id === planId) ?? refuse('该充值方案已停用') : undefined
  const paid = plan?.paid ?? call.fen('amount') ?? 0
  if (!paid) refuse('请输入充值金额')
  const { id } = store.add(cardOrders, { memberId: resident.id, cardId, amount: paid + (plan?.gift ?? 0) })
  return { pay_params: askForPayment(call, 'recharge', id, paid, shopId) }
}

onPaid('recharge', (backend, { referenceId, amount: paid }) => {
  const { store } = backend
  const { cardId, amount } = store.find(cardOrders, referenceId)!
  const card = store.find(cards, cardId)!
  refuseClosed(store, card.shopId)
  rechargeCard(store, card, { amount, paid, method: 'wechat' })
  announcePayment(backend, card.shopId, { amount: paid, channel: 'wechat', about: cardText('recharge', card) })
})
