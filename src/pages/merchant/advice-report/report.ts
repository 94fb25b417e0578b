import type { DataOf } from '@/types/call'

/** The report on a business. Any of it may be missing. */
export type FullReport = DataOf<'POST /api/ai-business/full-report'>
export type ReportAction = FullReport['ai']['actions'][number]
type ReportMetrics = FullReport['metrics']

export const isEmptyReport = ({ ai, metrics }: Partial<FullReport>) => !ai?.score && !ai?.summary && !metrics?.revenue7d

/** Whole yuan as they are, others with one decimal: 1200 → "1200", 88.25 → "88.3". */
export function moneyText(value: unknown): string {
  const amount = Number(value) || 0
  return Number.isInteger(amount) ? String(amount) : (Math.sign(amount) * Math.round(Math.abs(amount) * 10) / 10).toFixed(1)
}

/** How many of a hundred members have bought something. */
export const conversionOf = ({ totalMembers, payingCustomers = 0 }: ReportMetrics) => totalMembers ? Math.round(payingCustomers / totalMembers * 100) : 0
