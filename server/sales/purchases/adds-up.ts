/** What must always hold of purchases: recalculated from the records, nothing that is kept of them changes. */
import { sql } from 'drizzle-orm'
import { products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { shopMembers } from '../../loyalty/members/tables'
import { footprints } from '../footprints/tables'
import { recalculateAll } from './recalculate'
import { soldPieces, visits } from './tables'

/** Gives what was wrong, and mends it. */
export function faultsOfPurchases(store: Store): string[] {
  const kept = remembered(store)
  recalculateAll(store)
  const again = remembered(store)
  return [...new Set([...kept.keys(), ...again.keys()])].filter(what => kept.get(what) !== again.get(what)).map(what => `${what}: ${kept.get(what)}, by the records ${again.get(what)}`)
}

const remembered = ({ db }: Store) => new Map(db.all<{ what: string; sums: string }>(sql`
  select 'day ' || ${visits.day} || ' of ' || coalesce(${visits.memberId}, 'strangers') || ' at ' || ${visits.shopId} as what, ${visits.purchases} || ' for ' || ${visits.spent} || ' ' || ${visits.bought} as sums from ${visits}
  union all select 'member ' || ${shopMembers.memberId} || ' of ' || ${shopMembers.shopId},
    ${shopMembers.purchases} || ' for ' || ${shopMembers.spent} || ' from ' || coalesce(${shopMembers.firstPurchaseAt}, '-') || ' to ' || coalesce(${shopMembers.lastPurchaseAt}, '-') from ${shopMembers}
  union all select 'footprint ' || ${footprints.memberId} || ' at ' || ${footprints.shopId}, ${footprints.visits} || ' for ' || ${footprints.spent} || ' until ' || ${footprints.lastAt} from ${footprints}
  union all select 'product ' || ${products.id}, ${products.sales} || ', ranked ' || ${products.rankedSales} from ${products}
  union all select 'pieces ' || ${soldPieces.productId} || ' on ' || ${soldPieces.day}, ${soldPieces.quantity} || ', ranked ' || ${soldPieces.ranked} from ${soldPieces}
  union all select 'shop ' || ${shops.id}, ${shops.monthlySales} from ${shops}`).map(({ what, sums }) => [what, String(sums)]))
