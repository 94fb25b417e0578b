/** The report on a business. Any of it may be missing. */
export interface ReportAction { type?: string; label: string; desc?: string; source?: { type?: string; name: string } }

interface ReportMetrics {
  totalMembers?: number
  sleepingMembers?: number
  birthdayMembers?: number
  payingCustomers?: number
  revenue7d?: number
  revenueGrowth?: number
  orders7d?: number
  avgValue?: number | string
  productOnShelf?: number
  productOffShelf?: number
  productTotal?: number
}

export interface FullReport {
  ai?: { score?: number; summary?: string; diagnosis?: { member?: string; product?: string }; actions?: ReportAction[] }
  metrics?: ReportMetrics
  hotProducts?: { product_name: string; revenue: number }[]
  slowProducts?: { product_name: string; stock: number }[]
}

export const isEmptyReport = ({ ai, metrics }: FullReport) => !ai?.score && !ai?.summary && !metrics?.revenue7d

/** Whole yuan as they are, others with one decimal: 1200 → "1200", 88.25 → "88.3". */
export function moneyText(value: unknown): string {
  const amount = Number(value) || 0
  return Number.isInteger(amount) ? String(amount) : (Math.sign(amount) * Math.round(Math.abs(amount) * 10) / 10).toFixed(1)
}

/** How many of a hundred members have bought something. */
export const conversionOf = ({ totalMembers, payingCustomers = 0 }: ReportMetrics) => totalMembers ? Math.round(payingCustomers / totalMembers * 100) : 0
