/** The shops that a resident follows, likes and has shared: each once, the newest first. */
import type { MemberId } from '../../../src/types/numbers'
import { type Relation, relations } from '../../catalog/relations/tables'
import { type Shop, shops } from '../../catalog/shops/tables'
import { elsewhere } from '../../core/area'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'

export function shopsOf(store: Store, memberId: MemberId, kind: Relation['kind']): { shop: Shop; at: string }[] {
  const seen = new Set<number>()
  return store.all(relations, { memberId, kind }, { order: '-id' }).flatMap(({ shopId, at }) => {
    const shop = seen.has(shopId) ? undefined : store.find(shops, shopId)
    seen.add(shopId)
    return shop ? [{ shop, at }] : []
  })
}

export function countInteractions({ store, member }: Call) {
  const count = (kind: Relation['kind']) => shopsOf(store, member.id, kind).length
  return { follow_count: count('follow'), like_count: count('like'), share_count: count('share') }
}

/** Each list has names of its own. */
export const listFollows = ({ store, member }: Call) => ({
  list: shopsOf(store, member.id, 'follow').map(({ shop: { id, name, logo, type }, at }) => ({ id, name, logo, type, follow_time: at, created_at: elsewhere<string>() })),
})
export const listLikes = ({ store, member }: Call) => ({
  list: shopsOf(store, member.id, 'like').map(({ shop: { id, name, logo, type }, at }) => ({ id, name, logo, type, like_time: at, created_at: elsewhere<string>() })),
})
export const listShares = ({ store, member }: Call) => ({
  list: shopsOf(store, member.id, 'share').map(({ shop, at }) => ({
    business_id: shop.id, business_name: shop.name, business_pic: shop.logo, business_type: shop.type, created_at: at,
  })),
})
