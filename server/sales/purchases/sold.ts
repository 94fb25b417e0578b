/** How much of each product was sold: counted by days, so that a purchase never waits for a long history. */
import { type Column, type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import type { Purchase } from './bought'
import { customer } from './sums'
import { soldPieces, visits } from './tables'

const pieces = sql`${visits}, json_each(${visits.bought}) as purchase, json_each(purchase.value, '$.pieces') as piece`
const productOf = sql`piece.value ->> 'productId'`
const quantity = sql`coalesce(sum(piece.value ->> 'quantity'), 0)`
/** However many somebody takes, and whatever they pay: one piece a day. */
const ranked = sql`count(distinct ${customer})`
const sumOf = (column: Column, productId: number | Column): SQL => sql`(select coalesce(sum(${column}), 0) from ${soldPieces} where ${soldPieces.productId} = ${productId})`

/** Of what somebody bought that day, before and after it was recalculated. */
export function renewSold(store: Store, shopId: ShopId, day: string, bought: Purchase[]) {
  for (const productId of new Set(bought.flatMap(({ pieces }) => pieces.map(({ productId }) => productId)))) {
    const sold = store.db.get<{ quantity: number; ranked: number }>(sql`select ${quantity} as quantity, ${ranked} as ranked from ${pieces} where ${visits.shopId} = ${shopId} and ${visits.day} = ${day} and ${productOf} = ${productId}`)
    if (!store.change(soldPieces, { productId, day }, sold)) store.add(soldPieces, { productId, day, ...sold })
    countSold(store, productId)
  }
}

export function renewAllSold(store: Store) {
  store.remove(soldPieces, sql`true`)
  store.db.run(sql`insert into ${soldPieces} ("productId", day, quantity, ranked) select ${productOf}, ${visits.day}, ${quantity}, ${ranked} from ${pieces} group by 1, 2`)
  const [sales, rankedSales] = [soldPieces.quantity, soldPieces.ranked].map(column => sumOf(column, products.id))
  store.db.run(sql`update ${products} set sales = ${sales}, "rankedSales" = ${rankedSales} where sales <> ${sales} or "rankedSales" <> ${rankedSales}`)
}

function countSold(store: Store, productId: number) {
  store.change(products, productId, store.db.get<{ sales: number; rankedSales: number }>(sql`select ${sumOf(soldPieces.quantity, productId)} as sales, ${sumOf(soldPieces.ranked, productId)} as "rankedSales"`))
}
