/** The shop's side of a card in somebody's hand: given out, looked up, and used. */
import type { Id } from '../../../src/types/id'
import type { MemberId, Yuan } from '../../../src/types/numbers'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { membership, notePhone } from '../members/membership'
import { issueCard, useCard } from './holding'
import { cardRecord, holderRecord } from './record'
import { type Card, cards, cardTemplates } from './tables'
import { isOffered } from './trades'

export const showCard = (call: Call<{ card_no: string }, 'merchant' | 'staff'>) => ({ card: deskRecord(call, cardAtCounter(call)) })

/** Answers with what is left, so that nobody has to calculate. */
export function takeFromCard(call: Call<{ card_no: string; amount?: Yuan; remark?: string }, 'merchant' | 'staff'>) {
  const card = cardAtCounter(call)
  const used = useCard(call.store, card, {
    amount: card.kind === 1 ? call.fen('amount') : undefined,
    remark: call.text('remark').slice(0, 100),
    staffId: call.caller?.kind === 'staff' ? call.caller.id : undefined,
  })
  return { card: deskRecord(call, used) }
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

function cardAtCounter(call: Call<{ card_no: string }, 'merchant' | 'staff'>): Card {
  const number = call.code('card_no') || refuse('请输入卡号')
  const card = call.store.first(cards, { number }) ?? refuse('未找到该会员卡')
  return card.shopId === call.counterShop.id ? card : refuse('该卡不是本店的会员卡')
}

/** Here an expired card still counts as switched on: the desk tells the two apart. */
function deskRecord({ store }: Call, card: Card) {
  const now = new Date().toISOString()
  const valid_status = card.expiresAt && card.expiresAt < now ? 'expired' : card.startsAt > now ? 'pending' : 'active'
  return { ...cardRecord(store, card), ...holderRecord(store, card), valid_status, status: card.disabled ? 2 : 1 }
}
