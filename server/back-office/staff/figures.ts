/** What a shop's staff brought. Whoever was removed still counts for the shop. */
import { type SQL, sql } from 'drizzle-orm'
import type { Fen, ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { dayOf, startOf } from '../../core/town-time'
import { type Staff, staff } from '../../identity/accounts/tables'
import { promotions } from '../../loyalty/invites/tables'
import { SLEEPS_AFTER } from '../../loyalty/members/membership'
import { shopMembers } from '../../loyalty/members/tables'
import { visits } from '../../sales/purchases/tables'
import { writeOffs } from '../../sales/write-offs/tables'

interface Sums { promoted: number; today: number; referrals: number; packets: number; packetSum: number; coupons: number; active: number }

function sumUp(store: Store, whose: SQL): Sums {
  const awake = new Date(Date.now() - SLEEPS_AFTER).toISOString()
  return store.db.get<Sums>(sql`select count(*) as promoted, coalesce(sum(p."at" >= ${startOf(dayOf())}), 0) as today, coalesce(sum(p."isNew"), 0) as referrals,
    coalesce(sum(p."packet" > 0), 0) as packets, coalesce(sum(p."packet"), 0) as packetSum, coalesce(sum(p."hasCoupon"), 0) as coupons,
    coalesce(sum(${shopMembers.leftAt} is null and ${shopMembers.lastPurchaseAt} >= ${awake}), 0) as active
    from ${promotions} p left join ${shopMembers} on ${shopMembers.shopId} = p."shopId" and ${shopMembers.memberId} = p."memberId" where ${whose}`)
}

/**
 * What those whom they brought have bought since, and for how much. Of what a member of the staff wrote off themselves only that counts which was paid in the app:
 * the rest is their own word alone.
 */
const broughtBy = ({ db }: Store, staffId: number) => db.get<{ purchases: number; spent: Fen }>(sql`
  select count(*) as purchases, coalesce(sum(paid), 0) as spent from (
    select bought.value ->> 'amount' - iif(exists (
      select 1 from ${writeOffs} w where w."shopId" = p."shopId" and w."memberId" = p."memberId" and w."staffId" = p."staffId" and 'order-' || w."orderId" = bought.value ->> 'id'
    ), coalesce(bought.value ->> 'rest', 0), 0) as paid
    from ${promotions} p join ${visits} v on v."shopId" = p."shopId" and v."memberId" = p."memberId", json_each(v.bought) as bought
    where p."staffId" = ${staffId} and bought.value ->> 'at' >= p."at"
  ) where paid > 0`)

export function figuresOf(store: Store, { id, scans }: Staff) {
  const sums = sumUp(store, sql`p."staffId" = ${id}`)
  return {
    scan_count: scans, today_promo_count: sums.today, total_promo_count: sums.promoted, total_referrals: sums.referrals, new_member_count: sums.referrals,
    redpacket_count: sums.packets, redpacket_total: inYuan(sums.packetSum), coupon_count: sums.coupons, active_members: sums.active, total_contribution: inYuan(broughtBy(store, id).spent),
  }
}

export function countShop(store: Store, shopId: ShopId) {
  const { referrals, packets } = sumUp(store, sql`p."shopId" = ${shopId}`)
  const { scans } = store.db.get<{ scans: number }>(sql`select coalesce(sum(${staff.scans}), 0) as scans from ${staff} where ${staff.shopId} = ${shopId}`)
  return {
    total_staff: store.count(staff, { shopId, removedAt: null }), active_staff: store.count(staff, { shopId, active: true }),
    total_scans: scans, total_referrals: referrals, redpacket_count: packets,
  }
}

/** What those whom they brought bought since, beside all that their shop sold. */
export function ownShopFigures(store: Store, person: Staff) {
  const { purchases, spent } = broughtBy(store, person.id)
  const { all } = store.db.get<{ all: number }>(sql`select coalesce(sum(${visits.purchases}), 0) as "all" from ${visits} where ${visits.shopId} = ${person.shopId}`)
  return { promoted_members: store.count(promotions, { staffId: person.id }), promo_orders: purchases, total_contribution: inYuan(spent), store_total_orders: all }
}
