/** A member at the counter: found by what they can show, and their cards. */
import type { Id } from '../../../src/types/id'
import type { MemberId, Yuan } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { flat } from '../../core/area'
import { type MerchantCall, refuse } from '../../core/call'
import { dayOf } from '../../core/town-time'
import { announcePayment } from '../../sales/payments/announce'
import { cardText } from '../../sales/payments/in-words'
import { rechargeCard } from '../cards/holding'
import { cards, cardTemplates } from '../cards/tables'
import { membership } from '../members/membership'

/** The number of a card of this shop, which is the card's QR code, or the id in their personal center. */
export function findByCode(call: MerchantCall<{ code?: string }>) {
  const { store, ownShop: { id: shopId } } = call
  const code = call.code('code')
  const memberId = store.first(cards, { number: code, shopId })?.memberId ?? (/^\d{1,9}$/.test(code) ? Number(code) : undefined)
  const member = membership(store, shopId, memberId) ?? refuse('没有找到这位会员，请核对会员卡号或会员ID')
  return flat({ mid: member.memberId })
}

export function listCards({ store, ownShop }: MerchantCall, memberId: MemberId) {
  return store.all(cards, { shopId: ownShop.id, memberId, disabled: false }, { order: '-id' }).map(({
    id, kind, name, templateId, balance, usesLeft, uses, startsAt, expiresAt, number,
  }) => ({
    id, card_type: kind, template_name: store.find(cardTemplates, templateId)?.name ?? name, balance: inYuan(balance), remaining_count: usesLeft, total_count: uses,
    start_date: dayOf(startsAt), expire_date: expiresAt ? dayOf(expiresAt) : '', card_no: number,
  }))
}

const MOST = 1e7

/** Cash or a transfer that the merchant took themselves: it stands on the card, and never in the shop's wallet here. */
export function rechargeByHand(call: MerchantCall<{ card_id?: Id; member_id: MemberId | string; amount?: Yuan; payment_method?: string }>) {
  const { store, ownShop } = call
  const card = store.first(cards, { id: call.number('card_id'), memberId: call.number('member_id'), shopId: ownShop.id, kind: 1 }) ?? refuse('储值卡不存在')
  const amount = call.fen('amount') ?? 0
  if (amount < 1 || amount > MOST) refuse('请输入有效金额')
  const method = call.text('payment_method') === 'transfer' ? 'transfer' : 'cash'
  const { balance } = rechargeCard(store, card, { amount, paid: amount, method, remark: '手动充值' })
  announcePayment(call.backend, ownShop.id, { amount, channel: method, about: cardText('recharge', card) })
  return { balance: inYuan(balance) }
}
