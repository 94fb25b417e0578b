/** The records of the town as pages read them. `utils/records` makes them from whatever form a reply has. */

export type Id = number | string

/** 1 retail, 2 in-store service, 3 home service, 4 food. */
export type BusinessType = 1 | 2 | 3 | 4

export interface Position { latitude: number; longitude: number }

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

export interface ProductChoice { id: Id; name: string; price: number }

/** A product, dish or service as consumers see it. Prices are in yuan. */
export interface Product {
  id: Id
  name: string
  /** What is paid. */
  price: number
  original_price: number
  sales: number
  images: string[]
  description: string
  tags: string[]
  /** HTML. */
  detail: string
  /** Minutes, for a service. */
  duration?: number
  business_id?: Id
  business_name: string
  business_address: string
  /** Absent in some lists: the caller knows the shop's. */
  business_type?: BusinessType
  phone: string
  taste_options: string[]
  addons: ProductChoice[]
  specs: ProductChoice[]
}

/** Who does a service in a shop. */
export interface Technician { id: Id; name: string; avatar: string; description: string }

export interface ReviewTag { tag_name: string; tag_type: 'positive' | 'negative'; count: number }

/** What a shop's reviews say together. */
export interface ReviewAggregate {
  review_count: number
  /** 0 to 5, as the scores below; 0 where nobody gave one. */
  score_overall: number
  score_taste: number
  score_env: number
  score_service: number
  /** 0 to 1. */
  good_rate: number
  review_30d: number
  tag_top10: ReviewTag[]
}

export interface Review {
  id: Id
  business_id?: Id
  product_id?: Id
  product_name: string
  order_id?: Id
  /** Absent for an anonymous review. */
  member_id?: Id
  nickname: string
  avatar: string
  is_anonymous: boolean
  /** 1 to 5. */
  score_overall: number
  content: string
  images: string[]
  /** What the shop answered. */
  replies: string[]
  created_at: string
}

/** 1 stored value, 2 a number of uses, 3 a period. */
export type CardKind = 1 | 2 | 3

/** A member card that a shop sells. Money is in yuan. */
export interface CardTemplate {
  id: Id
  name: string
  card_type: CardKind
  price: number
  /** What a stored-value card is worth. */
  balance: number
  times: number
  valid_days: number
}

/** 1 money off above a minimum, 2 a rate, 3 cash voucher, 4 gift, 5 red packet. */
export type CouponKind = 1 | 2 | 3 | 4 | 5

/** A coupon that can be claimed. Money is in yuan; what a rate's value means, `utils/coupon` knows. */
export interface Coupon {
  id: Id
  title: string
  business_id?: Id
  business_name: string
  category_name: string
  discount_type: CouponKind
  discount_value: number
  min_amount: number
  valid_end: string
  /** How many are left; unknown for some lists. */
  left?: number
  batch_size: number
  is_redpacket: boolean
  is_got: boolean
  /** Metres. */
  distance?: number
  rating?: number
  /** When it ends, as the list words it. */
  expire_text: string
}

/** A community post. */
export interface Post {
  id: Id
  post_type: number
  title: string
  content: string
  images: string[]
  member_name: string
  member_avatar: string
  created_at: string
  like_count: number
  comment_count: number
  view_count: number
  is_liked: boolean
}

/** A local service that somebody offers. */
export interface ServicePost {
  id: Id
  title: string
  images: string[]
  category_name: string
  /** As the list words it, else the price in yuan. */
  price_desc: string
  phone: string
  juli: string
  description: string
  address: string
  /** The shop that offers it, when one does. */
  business_id?: Id
}

export interface Region {
  province: string
  province_code: string
  city: string
  city_code: string
  district: string
  district_code: string
  name: string
  region_code: string
  full_name: string
  latitude?: number
  longitude?: number
}
