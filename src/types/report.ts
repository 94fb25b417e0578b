import type { Id } from './id'

/** Somebody sent a customer to another shop. Amounts are yuan. */
export interface Report {
  id: Id
  order_no?: string
  /** 1: the customer buys there; 2: he only came. */
  order_type: number
  /** 0 open, 1 confirmed, 2 refused, 3 ended. */
  status: number
  target_business_name?: string
  referrer_business_name?: string
  referrer_staff_name?: string
  employee_name?: string
  customer_name?: string
  customer_phone?: string
  product_name?: string
  estimated_amount?: number
  actual_amount?: number | null
  actual_time?: string
  trade_content?: string
  transaction_note?: string
  confirm_note?: string
  activity_name?: string
  created_at?: string
  expire_time?: string
  expire_hours?: number
  confirmed_at?: string
  rejected_at?: string
}

export interface Activity { id: number; name: string }

/** What came of somebody's reports. */
export interface ReportStats {
  total?: number
  pending?: number
  confirmed?: number
  rejected?: number
  contribution_amount?: number
  contribution_score?: number
  activities?: Activity[]
}
