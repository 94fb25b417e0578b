import type { Id } from '@/types/id'

/** A product that a sum may stand for. */
export interface LedgerCandidate { product_id: Id; product_type?: Id; name: string; price: number; confidence: number }
export interface LedgerEntry { id: Id; amount: number; product_name?: string; match_status: string; created_at?: string; candidates?: LedgerCandidate[] }
export interface LedgerFigures { today_revenue?: number; today_count?: number; match_rate?: number; pending_count?: number }
export interface PriceMapSnapshot { current_version?: number; safe_count?: number; ambiguous_count?: number; combo_count?: number; blind_count?: number }

export const matchStates: Record<string, { name: string; tone: string }> = {
  auto_confirmed: { name: 'AI匹配', tone: 'text-good' },
  confirmed: { name: '已确认', tone: 'text-accent' },
  pending: { name: '待确认', tone: 'text-warn' },
  skipped: { name: '已跳过', tone: 'text-muted' },
}
