import type { ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { operatorNotices } from './tables'

/** Whoever applied for a shop may have no login but its merchant's: there it is read. */
export const tellShop = (store: Store, shopId: ShopId, title: string, text: string) => void store.add(operatorNotices, { shopId, kind: 'system', title, text })
