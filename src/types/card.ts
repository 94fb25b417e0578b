import type { RowOf } from './call'
import type { Id } from './id'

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

/** A card in a member's hands. Money is in yuan. */
export type MemberCard = RowOf<`GET /api/card/by-member/${string}`>
