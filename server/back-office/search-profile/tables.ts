import type { ShopId } from '../../../src/types/numbers'
import type { Row } from '../../core/store'
import { id, list, number, record, table, time, uniqueIndex } from '../../core/store/columns'
import type { Profile } from './form'

export interface StorePhoto { url: string; caption: string; order: number; isCover: boolean }

/** What a shop says of itself to those who search. */
export const searchProfiles = table('searchProfiles', {
  id: id(), shopId: number<ShopId>(), profile: record<Profile>().notNull(), photos: list<StorePhoto>(), createdAt: time(), updatedAt: time(),
}, row => [uniqueIndex('searchProfiles_shop').on(row.shopId)])
export type SearchProfile = Row<typeof searchProfiles>
