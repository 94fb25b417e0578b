import type { Id } from './id'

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
  /** Why others don't see it, where it is the reader's own. */
  status_text: string
  reject_reason: string
  /** 1 to 5. */
  score_overall: number
  content: string
  images: string[]
  /** What the shop answered. */
  replies: string[]
  created_at: string
}
