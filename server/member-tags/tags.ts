import type { MemberId, ShopId } from '../../src/types/numbers'
import type { Store } from '../store'
import { memberTags, type TagDef, tagDefs } from './tables'

/** The tags that a shop has given to a member. */
export const tagsOf = (store: Store, shopId: ShopId, memberId: MemberId): TagDef[] =>
  store.each(tagDefs, store.all(memberTags, { shopId, memberId }).map(({ tagId }) => tagId))
