/** The card side of a shop: what it sold and what was used up. */
import { and, eq, gte, sql } from 'drizzle-orm'
import type { Fen } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import type { MerchantCall } from '../../core/call'
import { dayOf, monthOf, startOf } from '../../core/town-time'
import { type CardKind, type CardMove, cardMoves, cards, cardTemplates } from '../../loyalty/cards/tables'

export function showCardStats({ store, ownShop: { id: shopId } }: MerchantCall) {
  const [today, month] = [startOf(dayOf()), startOf(monthOf(dayOf()))]
  const moved = (kind: CardMove['kind'], since = '') => store.count(cardMoves, [{ shopId, kind }, and(gte(cardMoves.at, since))!])
  const sum = (kind: CardMove['kind'], field: 'paid' | 'amount') =>
    store.db.select({ sum: sql<Fen>`coalesce(sum(${cardMoves[field]}), 0)` }).from(cardMoves).where(and(eq(cardMoves.shopId, shopId), eq(cardMoves.kind, kind))).all()[0].sum
  const ofKind = (kind: CardKind) => store.count(cards, { shopId, kind })
  const [sold, used] = [store.count(cards, { shopId }), moved('use')]
  return {
    card: {
      total_cards: sold,
      total_card_amount: inYuan(sum('sale', 'paid')),
      today_cards: moved('sale', today),
      month_cards: moved('sale', month),
      stored_count: ofKind(1),
      count_card_count: ofKind(2),
      period_count: ofKind(3),
    },
    verify: {
      total_verify_count: used,
      // Only stored value is taken off in money.
      total_verify_amount: inYuan(-sum('use', 'amount')),
      today_verify_count: moved('use', today),
      month_verify_count: moved('use', month),
      avg_verify_per_card: sold ? Math.round(used / sold * 10) / 10 : 0,
    },
    templates: store.all(cardTemplates, { shopId }).map(({ id, name, kind, price }) => ({ id, name, card_type: kind, price: inYuan(price) })),
  }
}
