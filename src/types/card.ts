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
export interface MemberCard {
  id: Id
  card_no: string
  card_type: CardKind
  /** The kind in the backend's words; the shop's own lists say "text". */
  card_type_name?: string
  card_type_text?: string
  /** What it was made from; the shop's own lists say "card". */
  template_name?: string
  card_name?: string
  member_name?: string
  member_phone?: string
  balance: number
  remaining_count: number
  total_count: number
  start_date?: string
  expire_date?: string
}
