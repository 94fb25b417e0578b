/** What somebody looks for, as it was heard. */
import type { Amenity, Fact, Order } from '../../../tools/hearing/conditions'
import type { Need } from '../../../tools/hearing/needs'
import type { Notices } from '../abilities/notices'
import type { Question } from './question'

/** One thing that an answer showed or spoke of. */
export interface Thing { list: 'shops' | 'products' | 'services' | 'posts' | 'coupons'; id: number }

/** All that shops of food sell: who wants "no food" refuses that. */
export const EATEN = '吃的'

/** A time of day, in minutes; none where only the day is named. */
export interface Moment { name: string; at?: number }

/** Under which conditions they look for it. */
export interface Conditions {
  amenities: Amenity[]
  order?: Order
  /** The most that it may cost, in yuan, and the least: "一百到两百的". */
  budget?: number
  least?: number
  open?: 'now' | Moment
  /** The least that others gave it, of five. */
  score?: number
  /** The most that it may be away, in metres. */
  away?: number
  /** How many come. */
  people?: number
}

/** What somebody looks for. */
export interface Search extends Conditions {
  among: 'shops' | 'offers' | 'posts'
  /** It finds the line of a shop that answers. */
  asked: Question
  /** Each question of it by itself. */
  questions: Question[]
  /** What they say besides naming it, clause by clause: "袖子长了能帮忙改的". */
  clauses: Question[]
  need?: Need
  /** The thing that they name: 枇杷, 羽绒服. */
  said?: string
  notices?: Notices
  /** What is asked about it besides: "附近的花店电话多少". */
  fact?: Fact
  /** What they want none of: 烧烤. */
  without: string[]
  /** Another district than the one where the asker is. */
  district?: string
}
