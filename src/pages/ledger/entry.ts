import type { DataOf, RowOf } from '@/types/call'

/** A product that a sum may stand for. */
export type LedgerCandidate = NonNullable<LedgerEntry['candidates']>[number]
export type LedgerEntry = RowOf<'GET /api/quorvex-business/ledger/pending'>
export type LedgerFigures = DataOf<'GET /api/quorvex-business/ledger/records'>['summary']
export type PriceMapSnapshot = DataOf<'GET /api/quorvex-business/ledger/price-map'>

export const matchStates: Record<string, { name: string; tone: string }> = {
  auto_confirmed: { name: 'AI匹配', tone: 'text-good' },
  confirmed: { name: '已确认', tone: 'text-accent' },
  pending: { name: '待确认', tone: 'text-warn' },
  skipped: { name: '已跳过', tone: 'text-muted' },
}
