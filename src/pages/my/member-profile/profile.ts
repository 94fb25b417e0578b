import type { Id } from '@/types/id'

export interface Profile {
  member: { id: Id; nickname?: string; avatar?: string; phone?: string; city_code?: string; member_days?: number }
  stats: { total_visits: number; total_spent: string; merchant_count: number; avg_amount: string }
  favorite_merchant?: { id: Id; name: string; logo?: string; visit_count: number }
  global_tags?: { name: string; color: string }[]
  recent_payments?: { id: Id; business_id: Id; business_name: string; business_logo?: string; business_type?: number; amount: string; paid_at: string }[]
}

export interface Growth {
  level: { current: { name: string }; next?: { name: string }; progress: number; points: number; target: number }
  radar?: Record<string, number>
}

export interface Briefing { text: string; actions?: { label: string; url: string }[]; source_type?: string }

export interface Community {
  stats: { posts: number; likes: number; comments: number }
  activities?: { type: string; id: Id; content: string; created_at: string; like_count: number; comment_count: number }[]
}

/** "138****0001"; a number of another length stays as it is. */
export const hiddenPhone = (phone = '') => phone.length === 11 ? `${phone.slice(0, 3)}****${phone.slice(-4)}` : phone
