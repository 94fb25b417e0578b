/** What residents do to shops: follow, like, share and join them. The same state stands wherever the shop does. */
import { area, get, post } from './area'
import { refuse, type Call } from './call'
import type { Store } from './store'
import type { Member, Relation, Shop } from './town'

export const relations = area({
  merchantInteraction: [post(act), get('/status', call => relationsOf(call.store, askedShop(call), call.member))],
})

const askedShop = (call: Call) => call.store.find('shops', call.number('business_id')) ?? refuse('商家不存在')

function act(call: Call) {
  const { store, member } = call
  const shop = askedShop(call)
  const asked = call.text('action')
  if (asked === 'share') add(store, member, shop, 'share')
  else if (asked === 'follow') set(store, member, shop, 'follow', true)
  else if (asked === 'unfollow') set(store, member, shop, 'follow', false)
  else if (asked === 'like') set(store, member, shop, 'like', !relationsOf(store, shop, member).is_liked)
  else refuse('不支持的操作')
  return relationsOf(store, shop, member)
}

function add(store: Store, member: Member, shop: Shop, kind: Relation['kind']) {
  store.add('relations', { memberId: member.id, shopId: shop.id, kind, at: new Date().toISOString() })
}

function set(store: Store, member: Member, shop: Shop, kind: 'follow' | 'like', on: boolean) {
  const isIt = (relation: Relation) => relation.kind === kind && relation.shopId === shop.id && relation.memberId === member.id
  if (!on) store.remove('relations', isIt)
  else if (!store.town.relations.some(isIt)) add(store, member, shop, kind)
}

/** The shop's counters, and how the asker stands to it. */
export function relationsOf(store: Store, shop: Shop, asker?: Member) {
  const follows = store.town.relations.filter(({ shopId, kind }) => shopId === shop.id && kind === 'follow')
  const likes = store.town.relations.filter(({ shopId, kind }) => shopId === shop.id && kind === 'like')
  const isAsker = ({ memberId }: { memberId: number }) => memberId === asker?.id
  return {
    follow_count: follows.length,
    like_count: likes.length,
    is_followed: follows.some(isAsker),
    is_liked: likes.some(isAsker),
    is_joined: store.town.memberships.some(membership => membership.shopId === shop.id && isAsker(membership)),
  }
}
