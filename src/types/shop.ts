import type { Coupon } from './coupon'
import type { Id } from './id'
import type { Position } from './place'

/** 1 retail, 2 in-store service, 3 home service, 4 food. */
export type BusinessType = 1 | 2 | 3 | 4

/** A merchant as consumers see it. */
export interface Business extends Partial<Position> {
  id: Id
  name: string
  logo: string
  /** The shop's picture. */
  pic: string
  cover_image: string
  address: string
  category_name: string
  /** As the reply gives it: kilometres or metres, by the call. */
  distance?: number
  /** The distance as a ready text. */
  juli: string
  rating?: number
  score_avg?: number
  review_count: number
  sales: number
  phone: string
  business_type: BusinessType
  /** 09:00-22:00 */
  open_time: string
  /** 1 or 2 means operating. */
  status?: number
  /** For good: nothing new is ordered or paid there. */
  is_closed: boolean
  tags: string[]
  intro: string
  description: string
  view_count: number
  is_followed: boolean
  is_liked: boolean
  is_joined: boolean
  follow_count: number
  like_count: number
  recommended_coupon?: Coupon
}
