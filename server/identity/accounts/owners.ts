/** Whose shop it is: its owner applied for it as a resident, or somebody did for them, with their phone number. */
import { type Column, or, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { members, merchants } from './tables'

export const shopsOf = (store: Store, memberId: MemberId): ShopId[] =>
  store.values(merchants, 'shopId', sql`(${merchants.memberId} = ${memberId} or ${merchants.phone} = (select ${members.phone} from ${members} where ${members.id} = ${memberId}))`)

export const ownsShop = (store: Store, memberId: MemberId, shopId: ShopId): boolean => shopsOf(store, memberId).includes(shopId)

/** A shop, and all others of its owner. */
export function withSisters(store: Store, shopId: ShopId): ShopId[] {
  const same = (column: Column) => sql`${column} in (select ${column} from ${merchants} where ${merchants.shopId} = ${shopId})`
  return [shopId, ...store.values(merchants, 'shopId', or(same(merchants.memberId), same(merchants.phone))!)]
}
