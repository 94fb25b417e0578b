import type { Id } from './id'
import type { Yuan } from './numbers'
import type { ProductChoice } from './product'
import type { BusinessType } from './shop'

export type FoodMode = 'takeout' | 'dinein' | 'pickup'

/** What a product page hands to the confirmation. Which fields there are depends on the kind of shop. */
export interface OrderData {
  id: Id
  name: string
  /** One piece as it was chosen, without add-ons, in yuan. */
  price: Yuan
  image: string
  business_type: BusinessType
  business_id?: Id
  quantity?: number
  /** What the product page showed for all of it. */
  totalPrice?: Yuan
  foodMode?: FoodMode
  people?: number | null
  taste?: string | null
  addons?: string[]
  /** For one piece. */
  addonTotal?: Yuan
  bookingDate?: string
  bookingTime?: string
  address?: string | null
  phone?: string
  note?: string
  spec?: ProductChoice | null
  /** "pickup" is the courier's: same-city delivery. */
  deliveryType?: 'self' | 'pickup'
  technician_id?: Id | null
}

/** A resident's own order, ready to be shown. Sums in yuan. */
export interface OwnOrder {
  id: Id
  bid: Id
  proid?: Id
  business_logo?: string
  business_name: string
  /** 10 waits for the visit, 20 is done, 30 was cancelled. */
  status: number
  status_text: string
  status_color: string
  propic?: string
  proname: string
  begintime_text?: string
  fwtype_text: string
  totalprice: Yuan
  /** After the coupon. */
  actual_pay?: Yuan
  createtime_text: string
  hexiao_code?: string
}

export interface OwnOrderDetail extends OwnOrder {
  business_id: Id
  business_address?: string
  business_phone?: string
  business_latitude?: number
  business_longitude?: number
  address?: string
  remark?: string
  paytime_text?: string
  discount_info?: { label: string; value: string }[]
}
