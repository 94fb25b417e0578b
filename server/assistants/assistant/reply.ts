/** What the assistant answers: a text, with the cards and chips that belong to it. */
import type { ChatSuggestion } from '../../../src/types/chat'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Post, ServicePost } from '../../messaging/community/tables'
import type { Thread } from '../records/answer-from-records'
import type { Wanted } from './find/wares'
import type { Offer } from './tell/suggestions'

export interface Answer {
  text: string
  shops?: readonly Shop[]
  products?: readonly Product[]
  /** The one thing of a shop of which it tells. */
  told?: Product
  /** What was added up. */
  priced?: Wanted[]
  services?: ServicePost[]
  posts?: Post[]
  offers?: Offer[]
  /** The phone shows three of them. */
  suggestions: ChatSuggestion[]
  /** Which rule answered. */
  by?: string
  /** It tells of what they have themselves. */
  isOwn?: true
  /** To which question it is the written answer, or which of their records it told: the next question may be asked of that. */
  about?: string
  /** By which the next question goes on with it. */
  thread?: Thread
  /** Nothing of it stands in their records, or with the shop. */
  isMissing?: boolean
  /** Nobody has what they looked for. */
  isNowhere?: boolean
  /** It only asks back. */
  isUnclear?: true
}
