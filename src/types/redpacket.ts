/** A shop's money for red packets, in yuan: sums come with their fen, ready to show. */
export interface RedpacketBalance {
  withdrawable_balance: string
  frozen_balance: string
  total_charged: string
  total_withdrawn: string
  /** Percent of a top-up. */
  fee_rate?: number
  /** One packet holds no more. */
  redpacket_max_amount?: number
  ai_auto_send: boolean
  ai_paused_by_balance: boolean
}

/** Cash that a shop hands out to residents near it. */
export interface RedpacketCampaign {
  id: number
  title?: string
  redpacket_type: string
  amount_mode: 'fixed' | 'random'
  discount_value: number
  total_amount?: number
  /** A day's limit for the AI's campaign, -1 without end. */
  total_count?: number
  issued_count?: number
  frozen_amount?: number
  radius?: number
  /** 1 running, 0 stopped, anything else ended. */
  status: number
  activity_start?: string
  activity_end?: string
}
