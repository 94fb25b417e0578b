import type { Store } from '../../core/store'
import { merchants } from '../../identity/accounts/tables'
import type { Shop } from './tables'

/** Whom one calls about a shop, which is not the line that it gives its customers: who was named, else its merchant. */
export function contactOf(store: Store, { id, contactName, contactPhone }: Pick<Shop, 'id' | 'contactName' | 'contactPhone'>) {
  const account = store.first(merchants, { shopId: id })
  return { name: contactName || account?.name || '', phone: contactPhone || account?.phone || '' }
}
