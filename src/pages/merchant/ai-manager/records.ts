import type { DataOf } from '@/types/call'
/** The figures of the merchant's center, as the backend sends them; a missing one reads as nothing. */
export type ShopStats = DataOf<'GET /api/quorvex-business/dashboard'>['dashboard']

export const noStats: ShopStats = {
  today_income: 0, total_income: 0, today_booking: 0, total_booking: 0, total_members: 0, today_new_members: 0, month_new_members: 0,
  total_products: 0, product_on: 0, product_off: 0, coupon_templates: 0, coupon_issued: 0, coupon_used: 0, health_score: null,
}

interface CardPart {
  total_cards: number
  total_card_amount: number
  today_cards: number
  month_cards: number
  stored_count: number
  count_card_count: number
  period_count: number
}
interface VerifyPart { total_verify_count: number; total_verify_amount: number; today_verify_count: number; month_verify_count: number; avg_verify_per_card: number }
export type CardStats = CardPart & VerifyPart

export const noCardStats: CardStats = {
  total_cards: 0, total_card_amount: 0, today_cards: 0, month_cards: 0, stored_count: 0, count_card_count: 0, period_count: 0,
  total_verify_count: 0, total_verify_amount: 0, today_verify_count: 0, month_verify_count: 0, avg_verify_per_card: 0,
}

export type DailyAdvice = Partial<DataOf<'POST /api/ai-business/daily-advice'>>

/** What the shop's industry gives it; on only where it is the number 1. */
export type FeatureConfig = Record<string, unknown>
