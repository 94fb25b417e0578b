import { shops } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { memberTags, tagDefs } from './tables'
import { addRuleTags } from './tags'

export const after = ['sample-past']

export default function fill(store: Store) {
  for (const { id } of store.all(shops)) addRuleTags(store, id)
  const tag = store.add(tagDefs, { shopId: 1, name: '少糖', description: '点单时记得问一句', color: '#9C27B0' })
  for (const memberId of [3, 5, 7]) store.addOnce(memberTags, { shopId: 1, memberId, tagId: tag.id })
}
