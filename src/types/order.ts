import type { RowOf } from './call'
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

/** A resident's own order, ready to be shown. Sums in yuan; `status` 10 waits for the visit, 20 is done, 30 was cancelled. */
export type OwnOrder = Extract<RowOf<'GET /api/booking/list'>, { proname: string }>
