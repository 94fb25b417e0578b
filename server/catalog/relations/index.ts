/** What residents do to shops: follow, like, share and join them. The same state stands wherever the shop does. */
import { sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { area, get, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import type { Member } from '../../identity/accounts/tables'
import { membership } from '../../loyalty/members/membership'
import { products } from '../products/tables'
import { noteCalculated } from '../shops/changes'
import { type Shop, shops } from '../shops/tables'
import { productLikes, type Relation, relations } from './tables'

declare module '../../core/calls' { interface Areas { relation: typeof relationAnswers } }
export const relationAnswers = area({
  merchantInteraction: [post(act), get('/status', (call: Call<{ business_id: ShopId | string }>) => standingOf(call.store, askedShop(call), call.member))],
})

/** They are easily invented, and each would count: enough for all who sit in a shop's Wi-Fi. */
const GUESTS_AN_HOUR = 100

const askedShop = (call: Call<{ business_id?: ShopId | string }>) => call.store.find(shops, call.number('business_id')) ?? refuse('商家不存在')

function act(call: Call<{ target_type?: string; target_id?: Id; action?: string; business_id?: ShopId | string }>) {
  call.limitStrangers('follows', GUESTS_AN_HOUR)
  if (call.text('target_type') === 'product') return likeProduct(call)
  const { store, member } = call
  const shop = askedShop(call)
  const asked = call.text('action')
  if (asked === 'share') store.add(relations, { memberId: member.id, shopId: shop.id, kind: 'share' })
  else if (asked === 'follow') set(store, member, shop, 'follow', true)
  else if (asked === 'unfollow') set(store, member, shop, 'follow', false)
  else if (asked === 'like') set(store, member, shop, 'like', !standingOf(store, shop, member).is_liked)
  else refuse('不支持的操作')
  return standingOf(store, askedShop(call), member)
}

/** Unlike a shop's, a product's like is named as it shall be: one that stands already stays. */
function likeProduct(call: Call<{ target_id?: Id; action?: string }>) {
  const product = call.store.find(products, call.number('target_id')) ?? refuse('商品不存在')
  const like = { memberId: call.member.id, productId: product.id }
  const asked = call.text('action')
  if (asked === 'like') call.store.addOnce(productLikes, like)
  else if (asked === 'unlike') call.store.remove(productLikes, like)
  else refuse('不支持的操作')
}

function set(store: Store, member: Member, shop: Shop, kind: 'follow' | 'like', on: boolean) {
  const relation = { memberId: member.id, shopId: shop.id, kind }
  if (!on) store.remove(relations, relation)
  else if (!store.has(relations, relation)) store.add(relations, relation)
  countFans(store, shop.id)
}

/** A person follows and likes a shop once, whoever they were before; each sharing counts. */
export function keepFirst(store: Store, memberId?: MemberId) {
  const again = store.all(relations, [memberId ? { memberId } : {}, { kind: ['follow', 'like'] }, sql`exists (select 1 from ${relations} as first
    where first."memberId" = ${relations.memberId} and first."shopId" = ${relations.shopId} and first.kind = ${relations.kind} and first.id < ${relations.id})`])
  for (const { id, shopId } of again) {
    store.remove(relations, id)
    countFans(store, shopId)
  }
}

/** Brings the shop's own counters up to date. */
export function countFans(store: Store, shopId: ShopId) {
  const number = (kind: Relation['kind']) => store.count(relations, { shopId, kind })
  noteCalculated(store, shopId, { followCount: number('follow'), likeCount: number('like') })
}

/** The shop's counters, and how the asker stands to it. */
export function standingOf(store: Store, shop: Shop, asker?: Member) {
  const did = (kind: Relation['kind']) => asker !== undefined && store.has(relations, { memberId: asker.id, shopId: shop.id, kind })
  return {
    follow_count: shop.followCount,
    like_count: shop.likeCount,
    is_followed: did('follow'),
    is_liked: did('like'),
    is_joined: membership(store, shop.id, asker?.id) !== undefined,
  }
}
