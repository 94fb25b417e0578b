import { sql } from 'drizzle-orm'
import type { Store } from '../../core/store'
import { type Merchant, merchants } from '../../identity/accounts/tables'
import { type Shop, shops } from './tables'

/** Whom one calls about a shop, which is not the line that it gives its customers: who was named, else its merchant. */
export function contactOf(store: Store, { id, contactName, contactPhone }: Pick<Shop, 'id' | 'contactName' | 'contactPhone'>) {
  const account = store.first(merchants, { shopId: id })
  return { name: contactName || account?.name || '', phone: contactPhone || account?.phone || '' }
}

/** By the number at which one calls them now: who applied with another one has given that up. */
export const merchantsAt = (store: Store, phone: string): Merchant[] =>
  store.all(merchants, sql`coalesce((select nullif(${shops.contactPhone}, '') from ${shops} where ${shops.id} = ${merchants.shopId}), ${merchants.phone}) = ${phone}`)
