import type { Coupon } from './coupon'
import type { Id } from './id'
import type { Post } from './post'

/** A post with all that the community's pages show of it. */
export interface TownPost extends Post {
  member_id?: Id
  /** A shop wrote it. */
  is_merchant: boolean
  merchant_coupon?: Coupon
  tags: string[]
  /** The assistant doesn't read it. */
  is_private: boolean
  /** 1 published, 2 waiting for review, 3 rejected. */
  status: number
  status_text: string
  reject_reason: string
  /** What the form of its kind adds, such as the prices of a second-hand item. */
  extra: Record<string, string>
}

export interface PostComment {
  id: Id
  member_id?: Id
  member_name: string
  member_avatar: string
  content: string
  /** 1 shown, 2 waiting for review, 3 rejected. */
  status: number
  created_at: string
}

/** A service, a job or somebody who looks for one, as its list shows it. */
export interface ListingSummary {
  id: Id
  title: string
  /** What it costs or pays. */
  worth: string
  note: string
  text: string
  tags: string[]
  urgent: boolean
  place: string
}

/** A service or a job in full. */
export interface Listing {
  id: Id
  /** Above the title. */
  badge: string
  title: string
  worth: string
  facts: { name: string; value: string }[]
  contact_name: string
  contact_phone: string
  contact_wechat: string
  content: string
  images: string[]
  member_name: string
  member_avatar: string
  created_at: string
  like_count: number
  view_count: number
  /** Somebody who looks for work. */
  is_seeker: boolean
}

export interface Promotion {
  id: Id
  title: string
  business_id?: Id
  business_name: string
  business_logo: string
  promotion_type: string
  promotion_price: string
  original_price: string
  start_time: string
  end_time: string
  images: string[]
  address: string
  description: string
  usage_notes: string
  contact_phone: string
}
