/** What was sold in the app, piece by piece: at the counter nobody notes what a payment was for. */
import { and, eq, gte, lte } from 'drizzle-orm'
import { products } from '../../../catalog/products/tables'
import { soldPieces } from '../../../sales/purchases/tables'
import type { Days } from '../../../tools/hearing/period'
import { type Asked, isMeant } from '../question'

/** How many pieces of each were sold on these days. */
export function soldOn(asked: Asked, { from, to }: Pick<Days, 'from' | 'to'>): Map<number, number> {
  const { store, shop } = asked
  const counts = new Map<number, number>()
  const rows = store.db.select({ id: soldPieces.productId, day: soldPieces.day, count: soldPieces.quantity }).from(soldPieces).innerJoin(products, eq(products.id, soldPieces.productId))
    .where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).all()
  for (const { id, day, count } of rows) if (isMeant(asked.but({ hours: undefined }), `${day}T12:00`)) counts.set(id, (counts.get(id) ?? 0) + count)
  return counts
}
