/**
 * The town as the backend keeps it: plain typed records, one list for each kind.
 * Amounts are in fen, times are ISO texts; what a page reads is made from these when it asks.
 */

import type { Caller } from './tokens'

/** Degrees in GCJ-02, as the maps of the phones use them. */
export interface Place { latitude: number; longitude: number }

export interface Member {
  id: number
  nickname: string
  /** A picture's path, as in every record. */
  avatar: string
  phone?: string
  openid?: string
  unionid?: string
  /** A guest is known by his phone's id and can't act in public. */
  guestDevice?: string
  inviterId?: number
  /** Who was logged in on his phone before him. */
  previousMemberId?: number
  lastPlace?: Place
  lastPage?: string
  createdAt: string
}

/** Who signs in with a name and a password. */
interface Account { id: number; name: string; phone: string; passwordHash: string; createdAt: string }
export interface Merchant extends Account { username: string; shopId: number; memberId?: number }
export interface Staff extends Account { shopId: number; staffCode: string; active: boolean; memberId?: number }
export interface Partner extends Account { city: string; memberId?: number }
export interface Employee extends Account { partnerId: number; memberId?: number }

/** 1 retail, 2 in-store service, 3 home service, 4 food. */
export type BusinessType = 1 | 2 | 3 | 4

export interface Shop extends Place {
  id: number
  name: string
  type: BusinessType
  categoryId: number
  categoryName: string
  logo: string
  pictures: string[]
  address: string
  /** Six digits, as the district tree has them. */
  districtCode: string
  phone?: string
  /** Opening, "-", closing: 09:00-22:00. Past midnight it wraps. */
  hours?: string
  open: boolean
  tags: string[]
  intro: string
  /** One line about the shop. */
  description: string
  /** Per person, in fen; food shops and services have one. */
  averageSpend?: number
  monthlySales: number
  viewCount: number
  createdAt: string
}

export interface ProductChoice { id: number; name: string; price: number }

export interface Product {
  id: number
  shopId: number
  name: string
  type: BusinessType
  price: number
  /** The list price, when there is a lower one. */
  listPrice?: number
  pictures: string[]
  description: string
  /** HTML. */
  detail: string
  tags: string[]
  category: string
  sales: number
  /** Length of a service in minutes. */
  duration?: number
  /** Food: tastes to choose from, and paid extras. */
  tastes?: string[]
  addons?: ProductChoice[]
  /** Retail: kinds with prices of their own. */
  specs?: ProductChoice[]
  /** A gift coupon that comes with a booking. */
  giftCouponId?: number
  onSale: boolean
}

export interface Technician { id: number; shopId: number; name: string; avatar: string; description: string }

/** What a member did to a shop. Follows and likes last until they are taken back; each sharing counts. */
export interface Relation { id: number; memberId: number; shopId: number; kind: 'follow' | 'like' | 'share'; at: string }

/** A member who joined a shop's own club. */
export interface Membership { id: number; memberId: number; shopId: number; joinedAt: string }

/** 1 stored value, 2 a number of uses, 3 a period. */
export type CardKind = 1 | 2 | 3

/** A member card that a shop sells. */
export interface CardTemplate {
  id: number
  shopId: number
  name: string
  kind: CardKind
  price: number
  /** A stored-value card holds its value and the gift. */
  value?: number
  gift?: number
  uses?: number
  period?: { unit: 'day' | 'week' | 'month' | 'year'; count: number }
  /** The service that a count or period card is for. */
  productId?: number
  /** After the purchase; 0 is without end. A period card goes by its period. */
  validDays: number
  description: string
  listed: boolean
  createdAt: string
}

/** 1 money off above a minimum, 2 a rate, 3 cash voucher, 4 gift, 5 red packet (cash). */
export type CouponKind = 1 | 2 | 3 | 4 | 5

export interface Coupon {
  id: number
  /** Absent for the platform's own coupons. */
  shopId?: number
  title: string
  kind: CouponKind
  /** Fen; for a rate the percent of the price that remains: 85 is 8.5折. */
  value: number
  minSpend: number
  /** -1 is without end. */
  total: number
  claimed: number
  perMember: number
  /** How many a member gets with one claim. */
  batchSize: number
  validFrom?: string
  validUntil?: string
  /** Days of validity after the claim, in place of fixed dates. */
  validDays?: number
  /** Offered to everybody on the coupon square. */
  plaza: boolean
  active: boolean
  createdAt: string
}

export interface Claim {
  id: number
  couponId: number
  memberId: number
  code: string
  validUntil?: string
  usedAt?: string
  claimedAt: string
}

/** Money in and out of a member's balance: red packets, and what he paid with them. */
export interface CashMove {
  id: number
  memberId: number
  /** Below zero it went out. */
  amount: number
  balance: number
  note: string
  at: string
}

/** A line at the top of the chat that leads to a coupon, or to all of them. */
export interface GuideLine { id: number; text?: string; couponId?: number; shown: number; tapped: number }

/** Runs across the chat; a tap leads to its coupon, shop or page, else it shows its content. */
export interface Announcement { id: number; title: string; content: string; couponId?: number; shopId?: number; url?: string }

/** A way into the app beside the inbox: 1 opens a page, 2 scans, 3 opens a page of merchants. */
export interface QuickEntry { id: number; name: string; linkType: 1 | 2 | 3; link?: string }

/** 1 post, 2 convenience notice, 3 hiring, 4 job seeking, 6 second-hand. */
export interface Post {
  id: number
  type: 1 | 2 | 3 | 4 | 6
  memberId?: number
  shopId?: number
  title: string
  content: string
  pictures: string[]
  tags: string[]
  districtCode: string
  likes: number[]
  viewCount: number
  /** 1 published, 2 waiting, 3 rejected. */
  status: 1 | 2 | 3
  extra?: Record<string, string>
  createdAt: string
}

/** A local service that somebody offers: moving, cleaning, locks. */
export interface ServicePost extends Place {
  id: number
  memberId: number
  title: string
  description: string
  categoryName: string
  tags: string[]
  price?: number
  priceText: string
  area: string
  contactName: string
  contactPhone: string
  pictures: string[]
  districtCode: string
  createdAt: string
}

/** One thing of a booking, at the price of one with all that was chosen. */
export interface BookedItem { productId: number; name: string; /** Such as its size, taste and extras. */ choices: string[]; price: number; quantity: number }

/** What a resident wants of a shop, and when. It is paid and written off in the shop. */
export interface Booking {
  id: number
  number: string
  /** Eight digits that the shop writes the booking off by. */
  verifyCode: string
  shopId: number
  /** Nobody has to be logged in to book. */
  memberId?: number
  type: BusinessType
  /** Empty when only a time was booked. */
  items: BookedItem[]
  total: number
  /** What a coupon took off the total. */
  claimId?: number
  discount?: number
  /** As the resident's calendar and clock show them: 2026-12-22 and 09:30. */
  day?: string
  time?: string
  people?: number
  technicianId?: number
  phone?: string
  /** Where it is brought, or done; otherwise the resident comes to the shop. */
  address?: string
  place?: Place
  remark: string
  state: 'booked' | 'done' | 'cancelled'
  createdAt: string
}

export interface Review {
  id: number
  shopId: number
  productId?: number
  bookingId?: number
  memberId: number
  anonymous: boolean
  /** 1 to 5; the part scores only where they were given. */
  score: number
  taste?: number
  environment?: number
  service?: number
  content: string
  tags: string[]
  pictures: string[]
  replies: string[]
  published: boolean
  createdAt: string
}

/** How far one side of a conversation has come, each time by the id of a message. */
interface Progress { readTo: number; /** What came up to here it has deleted for itself. */ deletedTo?: number }

/** What a resident and a shop write to each other; there is one for each two. */
export interface Conversation {
  id: number
  memberId: number
  shopId: number
  member: Progress
  shop: Progress
  /** Nobody can write any more, until the resident turns to the shop again. */
  ended?: boolean
  createdAt: string
}

/** With a coupon it is an offer. */
export interface Message { id: number; conversationId: number; from: 'member' | 'shop'; text: string; couponId?: number; at: string }

/** A letter from a shop to one of its members. */
export interface Notice {
  id: number
  shopId: number
  memberId: number
  title: string
  text: string
  couponId?: number
  /** It is all about its coupon. */
  advert?: boolean
  read: boolean
  at: string
}

/** A file that somebody sent, and may take back. */
export interface Upload { id: number; path: string; owner: Caller }

/** Somebody agreed to a legal text; a newcomer does so before anybody knows him. */
export interface Consent { id: number; type: string; version: string; memberId?: number; at: string }

/** How often somebody without a login asked the assistant on a day. */
export interface GuestQuestions { id: number; asker: string; day: string; count: number }

/** Something that a resident did in the app. */
export interface BehaviorRecord {
  id: number
  type: string
  targetType: string
  targetId?: number
  name: string
  shopId?: number
  memberId?: number
  at: string
}

/** A developer's app found that this backend and another answer differently. */
export interface Difference { id: number; method: string; url: string; differences: string; at: string }

export interface Town {
  members: Member[]
  merchants: Merchant[]
  staff: Staff[]
  partners: Partner[]
  employees: Employee[]
  shops: Shop[]
  products: Product[]
  technicians: Technician[]
  relations: Relation[]
  memberships: Membership[]
  cardTemplates: CardTemplate[]
  coupons: Coupon[]
  claims: Claim[]
  cashMoves: CashMove[]
  guideLines: GuideLine[]
  announcements: Announcement[]
  quickEntries: QuickEntry[]
  posts: Post[]
  services: ServicePost[]
  bookings: Booking[]
  reviews: Review[]
  conversations: Conversation[]
  messages: Message[]
  notices: Notice[]
  uploads: Upload[]
  consents: Consent[]
  events: BehaviorRecord[]
  guestQuestions: GuestQuestions[]
  differences: Difference[]
}
