import type { Store } from '../store'
import { memberTags, type TagDef, tagDefs } from './tables'

/** The tags that a shop has given to a member. */
export const tagsOf = (store: Store, shopId: number, memberId: number): TagDef[] =>
  store.each(tagDefs, store.all(memberTags, { shopId, memberId }).map(({ tagId }) => tagId))
