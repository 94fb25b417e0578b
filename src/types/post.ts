import type { Id } from './id'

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
