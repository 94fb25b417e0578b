import type { Coupon } from './coupon'
import type { Id } from './id'
import type { Post, ServicePost } from './post'
import type { Product } from './product'
import type { Business } from './shop'

/** One entry of the conversation with the assistant. */
export interface ChatMessage {
  /** Unique as long as the page lives. */
  id: number
  role: 'user' | 'assistant'
  /** An assistant's empty text shows no bubble. */
  content: string
  _streaming?: boolean
  /** The connection broke after a part of the answer had come. */
  _interrupted?: boolean
  /** The user's text was posted to the community. */
  _published?: boolean
  merchants?: Business[]
  products?: Product[]
  coupons?: Coupon[]
  posts?: Post[]
  services?: ServicePost[]
  /** Cards of a kind that the page doesn't draw. */
  cards?: Record<string, unknown>[]
  suggestions?: ChatSuggestion[]
  tokens_used?: number
  model?: string
}

export type NewMessage = Omit<ChatMessage, 'id'>

/** A chip under an answer, as the assistant sends it. */
export interface ChatSuggestion {
  text: string
  /** The question that a tap sends. */
  query?: string
  /** 1 opens a page, 2 asks, 3 makes an offer. */
  display_type?: number
  link_value?: string
  action?: string
  params?: { keyword?: string; business_id?: Id; phone?: string }
  /** A call for help: it leads everything else. */
  urgent?: boolean
  isAd?: boolean
  coupon_id?: Id
  content_type?: string
  content_params?: { limit?: number }
  /** An offer's terms stand beside these fields. */
  [term: string]: unknown
}

/** What a scanned code turned out to be. */
export interface ScanRecord {
  raw: string
  type?: 'merchant' | 'product' | 'url' | 'unknown'
  merchantId?: string
  productId?: string
}
