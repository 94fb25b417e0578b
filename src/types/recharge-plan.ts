import type { Id } from './id'

/** What a stored-value card can be filled with: paid, given on top, and both together. In yuan. */
export interface CardRechargePlan { id: Id; name: string; pay_amount: number; gift_amount: number; total_amount: number; sort_order: number; status: number }
