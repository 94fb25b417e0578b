import type { DataOf } from '@/types/call'

/** The report on a business. Any of it may be missing. */
export type FullReport = DataOf<'POST /api/ai-business/full-report'>
export type ReportAction = FullReport['ai']['actions'][number]
type ReportMetrics = FullReport['metrics']

export const isEmptyReport = ({ ai, metrics }: Partial<FullReport>) => !ai?.score && !ai?.summary && !metrics?.revenue7d

/** How many of a hundred members have bought something. */
export const conversionOf = ({ totalMembers, payingCustomers = 0 }: ReportMetrics) => totalMembers ? Math.round(payingCustomers / totalMembers * 100) : 0
