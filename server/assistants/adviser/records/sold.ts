/** What was sold in the app, piece by piece: at the counter nobody notes what a payment was for. */
import { and, eq, gte, lte } from 'drizzle-orm'
import { products } from '../../../catalog/products/tables'
import { soldPieces, visits } from '../../../sales/purchases/tables'
import type { Days } from '../../../tools/hearing/period'
import { type Asked, isMeant } from '../question'

/** How many pieces of each were sold on these days, at the hours that they name. */
export function soldOn(asked: Asked, { from, to }: Pick<Days, 'from' | 'to'>): Map<number, number> {
  const { store, shop, said: { hours } } = asked
  const counts = new Map<number, number>()
  const add = (id: number, count: number) => counts.set(id, (counts.get(id) ?? 0) + count)
  if (hours) {
    const bought = store.all(visits, [{ shopId: shop.id }, gte(visits.day, from), lte(visits.day, to)]).flatMap(({ bought }) => bought)
    for (const { at, pieces } of bought) if (isMeant(asked, at)) for (const { productId, quantity } of pieces) add(productId, quantity)
    return counts
  }
  const rows = store.db.select({ id: soldPieces.productId, day: soldPieces.day, count: soldPieces.quantity }).from(soldPieces).innerJoin(products, eq(products.id, soldPieces.productId))
    .where(and(eq(products.shopId, shop.id), gte(soldPieces.day, from), lte(soldPieces.day, to))).all()
  for (const { id, day, count } of rows) if (isMeant(asked, `${day}T12:00`)) add(id, count)
  return counts
}
