/** WeChat pays a shop itself. What its customers take from their pocket money, and what the operator's coupons take off, stands in the town's books alone until the operator has paid it. */
import { and, eq, inArray, or, sql } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { moves } from '../money/tables'

/** Paid by the operator, as the ledger names it. */
export const settlement = { reason: 'settlement', note: '平台结算' }

/** By shop; those that get nothing aren't in it. */
export function owedSums(store: Store, shopId?: ShopId): Map<ShopId, Fen> {
  const sum = sql<Fen>`sum(${moves.amount})`
  const rows = store.db.select({ shopId: moves.ownerId, sum }).from(moves)
    .where(and(eq(moves.purse, 'shop'), shopId ? eq(moves.ownerId, shopId) : undefined, or(inArray(moves.otherPurse, ['member', 'operator']), eq(moves.reason, settlement.reason))))
    .groupBy(moves.ownerId).having(sql`${sum} > 0`).all()
  return new Map(rows.map(row => [row.shopId, row.sum]))
}

export const owedTo = (store: Store, shopId: ShopId): Fen => owedSums(store, shopId).get(shopId) ?? 0
