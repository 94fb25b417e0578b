/**
 * A shop that closed for good is still there for whoever holds something of it: their coupons and cards are used up, its merchant logs in, it is paid what it is owed.
 * Nobody finds it any more, and it takes nothing new. All lists and offers ask here; `runtime/closed-shops.test.ts` looks whether one forgets it.
 */
import { type SQL, sql } from 'drizzle-orm'
import type { AnySQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { ShopId } from '../../../src/types/numbers'
import { refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { CLOSED, shops } from './tables'

export const isClosed = (store: Store, shopId: ShopId | null | undefined): boolean =>
  shopId !== undefined && shopId !== null && store.kept(shops, { closed: true }).some(({ id }) => id === shopId)

/** Also where somebody was paying as it closed: then the money goes back. */
export function refuseClosed(store: Store, shopId: ShopId | undefined) {
  if (isClosed(store, shopId)) refuse(CLOSED)
}

/** Rows whose shop is still open for business, and those that are nobody's: `call.pageOf(posts, [{ status: 1 }, ofOpenShops(posts.shopId)], …)`. */
export const ofOpenShops = (shopId: AnySQLiteColumn): SQL =>
  sql`(${shopId} is null or ${shopId} not in (select ${shops.id} from ${shops} where ${shops.closed}))`
