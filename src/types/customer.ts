import type { Id } from './id'

/** How far a member's way with a shop has come. */
export type Stage = 'new' | 'active' | 'dormant' | 'lost'

/** A shop's member, as his merchant sees him. Money in yuan. */
export interface Customer {
  memberId: Id
  avatar?: string
  nickname?: string
  phone?: string
  level?: number
  lifecycle?: string
  rfmScore?: number
  rfmLabel?: string
  joinDate?: string
  totalPoints?: number
  /** In percent. */
  churnRisk?: number
  repurchaseIntent?: number
  totalAmount?: number
  avgOrderAmount?: number
  totalOrders?: number
  avgFrequencyDays?: number
  preferredTimeSlot?: string
  preferredCategories?: string[]
  systemTags?: string[]
  lastOrderAt?: string
  lastVisitAt?: string
}

/** All that the shop knows of him. */
export interface CustomerProfile extends Customer {
  lifecycleDays?: number
  behaviorTags?: string[]
  customTags?: string[]
  /** 0 to 100. */
  couponSensitivity?: number
  totalCouponsUsed?: number
  totalCouponsSaved?: number
  recentOrders?: { orderId: Id; orderTime?: string; productCount?: number; amount?: number; paymentMethod?: string }[]
  paymentRecords?: { id: Id; paidAt?: string; payChannel?: string; amount?: number }[]
  aiInsights?: string[]
}
