/** A payment that a shop received, with the names under which its lists read it. Sums in yuan, as text. */
export interface Receipt {
  id: number | string
  amount: string
  money: string
  channel: string
  channel_name: string
  pay_type: string
  user_nickname: string
  pay_time: string
  pay_time_str?: string
  created_at: string
  status: number
  status_str: string
}

export interface ReceiptDetail extends Receipt {
  out_trade_no: string
  transaction_id?: string
  user: { nickname: string; phone?: string }
  /** The order that was written off with it. */
  verify?: { order_no: string; paid_at: string }
}

interface PeriodSum { count: number; total_amount: string }
export type PaymentStats = Record<'today' | 'week' | 'month', PeriodSum>
