/** Who belongs to a shop, and what they have bought there. */
import { sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { DAY } from '../../core/town-time'
import { renewContact } from '../../sales/orders/changes'
import { bought, sumsOf, theirs, type Whose } from '../../sales/purchases/sums'
import { visits } from '../../sales/purchases/tables'
import { type ShopMember, shopMembers } from './tables'

/** So long without a purchase, and a member sleeps. */
export const SLEEPS_AFTER = 60 * DAY

export const membership = (store: Store, shopId: ShopId, memberId: MemberId | undefined): ShopMember | undefined =>
  store.first(shopMembers, { shopId, memberId, leftAt: null })

/** The number that they told this shop; what else the town knows of them is not the shop's. */
export const phoneFor = (store: Store, shopId: ShopId, memberId: MemberId | undefined): string => membership(store, shopId, memberId)?.phone ?? ''

/** Those who belong to the shop now. */
export const membersOf = (store: Store, shopId: ShopId): ShopMember[] => store.all(shopMembers, { shopId, leftAt: null })

/** `isNew` is true once for each member and shop, however often they leave and join again: gifts go by it. */
export function joinShop(store: Store, shopId: ShopId, memberId: MemberId, about: Partial<ShopMember> = {}): { joined: ShopMember; isNew: boolean } {
  const before = store.first(shopMembers, { shopId, memberId })
  if (!before) return { joined: store.add(shopMembers, { ...about, shopId, memberId, ...sumsOf(store, shopId, memberId).bought }), isNew: true }
  if (before.leftAt) store.change(shopMembers, before.id, { leftAt: null, joinedAt: new Date().toISOString() })
  return { joined: store.find(shopMembers, before.id)!, isNew: false }
}

/** Takes neither their cards nor their coupons, but the number that they shared. */
export function leaveShop(store: Store, shopId: ShopId, memberId: MemberId) {
  store.change(shopMembers, { shopId, memberId, leftAt: null }, { leftAt: new Date().toISOString(), phone: null })
}

/** Nobody has confirmed it: it is what the shop knows of them, not their login's number. */
export function notePhone(store: Store, { id }: ShopMember, phone: string) {
  store.change(shopMembers, id, { phone })
}

/** The member's number is another now, or none: shops that know the old one would call nobody, or somebody else. */
export function renewPhone(store: Store, memberId: MemberId, before: string, phone: string | undefined) {
  store.change(shopMembers, { memberId, phone: before }, { phone: phone ?? null })
  renewContact(store, memberId, before, phone)
}

/** What they have bought there, all of it. */
export function renewBought({ db }: Store, who: Whose) {
  db.run(sql`update ${shopMembers} set (purchases, spent, "firstPurchaseAt", "lastPurchaseAt")
    = (select ${bought} from ${visits} where ${visits.shopId} = ${shopMembers.shopId} and ${visits.memberId} = ${shopMembers.memberId})
    where ${theirs(who, shopMembers)}`)
}
