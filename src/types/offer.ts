import type { Coupon } from './coupon'
import type { Id } from './id'

/** A red packet that the app offers by itself. */
export interface LuckyBagItem {
  coupon_id: number
  business_id?: number
  business_name: string
  title: string
  discount_value: number
  min_amount: number
  valid_end?: string
  distance?: number | string
  is_claimed: boolean
}

/** A line above the conversation that leads to an offer, or to all of them. */
export interface Guide { text: string; copy_id?: Id; offer?: Coupon }

/** Passes by above the input; a tap leads to its offer, shop or page, else it shows its content. */
export interface Announcement {
  title: string
  content: string
  type: string
  targetId?: Id
  url: string
  is_redpacket: boolean
  offer: Coupon
}
