/** The shop's side of a card in somebody's hand: given out, looked up, and used. */
import { gte } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { MemberId, Yuan } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import { type Backend, type Call, type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { clockOf, dayOf, startOf } from '../../core/town-time'
import { tellAnew } from '../../messaging/notices/send'
import { ordersNamed, ordersToPay, toPayRecord } from '../../sales/orders/to-pay'
import { membership, notePhone } from '../members/membership'
import { issueCard, pieceOf, useCard } from './holding'
import { cardKindNames, cardRecord, holderRecord } from './record'
import { type Card, type CardMove, cardMoves, cards, cardTemplates } from './tables'
import { isOffered } from './trades'

/** The town writes it, though it comes from the shop. */
export const CARD_USED = '会员卡使用提醒'

export function showCard(call: MerchantCall<{ card_no: string }>) {
  const card = cardAtCounter(call)
  return { card: deskRecord(call, card), to_pay: ordersFor(call.store, card).map(order => toPayRecord(call.store, order)) }
}

/** What its holder may pay with it: a card for one service pays for no other. */
const ordersFor = (store: Store, card: Card) => ordersToPay(store, card).filter(order => !card.productId || pieceOf(card, order))

/** Answers with what is left, so that nobody has to calculate. Who has seen a card's number could use it: its merchant alone does, and its holder hears of it. */
export function takeFromCard(call: MerchantCall<{ card_no: string; amount?: Yuan; remark?: string; paid_for?: string[] }>) {
  const card = cardAtCounter(call)
  const used = useCard(call.store, card, {
    amount: card.kind === 1 ? call.fen('amount') : undefined,
    remark: call.text('remark').slice(0, 100),
  }, ordersNamed(call.store, call.field('paid_for'), ordersFor(call.store, card)))
  tellUses(call.backend, card)
  return { card: deskRecord(call, used) }
}

const MOST_TOLD = 20

/** In no words of the shop's: this is no letter of theirs. */
function tellUses(backend: Backend, { shopId, memberId }: Card) {
  const { store } = backend
  const today = store.all(cardMoves, [{ shopId, memberId, kind: 'use' }, gte(cardMoves.at, startOf(dayOf()))], { order: '-id', limit: MOST_TOLD })
  const told = (move: CardMove) => {
    const { kind, number } = store.find(cards, move.cardId)!
    const used = { 1: `用去¥${yuanWords(-move.amount)}，还剩¥${yuanWords(move.balance)}`, 2: `用去1次，还剩${move.usesLeft}次`, 3: '到店使用' }[kind]
    return `${clockOf(move.at)} ${cardKindNames[kind]}（尾号${number.slice(-4)}）${used}`
  }
  tellAnew(backend, memberId, { shopId, title: CARD_USED, text: [...today.map(told), '不是您本人使用的，请联系商家。'].join('\n') })
}

/** Nothing is paid here for it. */
export function issueByHand(call: MerchantCall<{ card_template_id: Id; member_id: MemberId | string; phone?: string }>) {
  const { store, ownShop: { id: shopId } } = call
  const template = store.first(cardTemplates, { id: call.number('card_template_id'), shopId }) ?? refuse('会员卡模板不存在')
  if (!isOffered(store, template)) refuse('该会员卡已下架')
  const member = membership(store, shopId, call.number('member_id')) ?? refuse('该会员不属于本店')
  if (!holderRecord(store, member).member_phone) {
    const phone = /^1\d{10}$/.exec(call.text('phone'))?.[0] ?? refuse('请填写会员的手机号')
    notePhone(store, member, phone)
  }
  const card = issueCard(store, template, { memberId: member.memberId, paid: 0, method: 'gift' })
  return { card: deskRecord(call, card) }
}

function cardAtCounter(call: MerchantCall<{ card_no: string }>): Card {
  const number = call.code('card_no') || refuse('请输入卡号')
  const card = call.store.first(cards, { number }) ?? refuse('未找到该会员卡')
  return card.shopId === call.ownShop.id ? card : refuse('该卡不是本店的会员卡')
}

/** Here an expired card still counts as switched on: the desk tells the two apart. */
function deskRecord({ store }: Call, card: Card) {
  const now = new Date().toISOString()
  const valid_status = card.expiresAt && card.expiresAt < now ? 'expired' : card.startsAt > now ? 'pending' : 'active'
  return { ...cardRecord(store, card), ...holderRecord(store, card), valid_status, status: card.disabled ? 2 : 1 }
}
