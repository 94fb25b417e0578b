/** What an employee earned altogether. Sums are yuan. */
export interface EarningsSummary {
  stats?: { total_profit?: string; month_profit?: string; today_profit?: string; merchant_count?: number }
  /** In percent. */
  my_rate?: number
  tax_summary?: Record<
    'total_gmv' | 'total_vat' | 'total_surcharge' | 'total_payment_fee' | 'total_net_income' | 'total_partner_amount' | 'total_employee_amount', string | number
  >
}

/** One entry, by the names that each of two pages knows. */
export interface ProfitEntry {
  id: number
  profit_type: string
  merchant_name?: string
  created_at?: string
  profit_amount: string
  base_amount: string
  business_name?: string
  source_type?: string
  /** With a "T" between day and time. */
  settled_at?: string
  employee_amount?: string
}
