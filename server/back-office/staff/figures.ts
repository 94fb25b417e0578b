/** What a shop's staff brought. Whoever was removed still counts for the shop. */
import { type SQL, sql } from 'drizzle-orm'
import type { ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import type { Store } from '../../core/store'
import { dayOf, startOf } from '../../core/town-time'
import { type Staff, staff } from '../../identity/accounts/tables'
import { promotions } from '../../loyalty/invites/tables'
import { SLEEPS_AFTER } from '../../loyalty/members/membership'
import { shopMembers } from '../../loyalty/members/tables'
import { visits } from '../../sales/purchases/tables'

interface Sums { promoted: number; today: number; referrals: number; packets: number; packetSum: number; coupons: number; contribution: number; active: number }

function sumUp(store: Store, whose: SQL): Sums {
  const awake = new Date(Date.now() - SLEEPS_AFTER).toISOString()
  return store.db.get<Sums>(sql`select count(*) as promoted, coalesce(sum(p."at" >= ${startOf(dayOf())}), 0) as today, coalesce(sum(p."isNew"), 0) as referrals,
    coalesce(sum(p."packet" > 0), 0) as packets, coalesce(sum(p."packet"), 0) as packetSum, coalesce(sum(p."hasCoupon"), 0) as coupons,
    coalesce(sum(max(0, ${shopMembers.spent} - p."spentBefore")), 0) as contribution, coalesce(sum(${shopMembers.leftAt} is null and ${shopMembers.lastPurchaseAt} >= ${awake}), 0) as active
    from ${promotions} p left join ${shopMembers} on ${shopMembers.shopId} = p."shopId" and ${shopMembers.memberId} = p."memberId" where ${whose}`)
}

export function figuresOf(store: Store, { id, scans }: Staff) {
  const sums = sumUp(store, sql`p."staffId" = ${id}`)
  return {
    scan_count: scans, today_promo_count: sums.today, total_promo_count: sums.promoted, total_referrals: sums.referrals, new_member_count: sums.referrals,
    redpacket_count: sums.packets, redpacket_total: inYuan(sums.packetSum), coupon_count: sums.coupons, active_members: sums.active, total_contribution: inYuan(sums.contribution),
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

/** What those whom they brought bought since, beside all that their shop sold: as many purchases as their sum consists of. */
export function ownShopFigures(store: Store, person: Staff) {
  const { total_promo_count, total_contribution } = figuresOf(store, person)
  const { brought, all } = store.db.get<{ brought: number; all: number }>(sql`select
    (select count(*) from ${promotions} p join ${visits} v on v."shopId" = p."shopId" and v."memberId" = p."memberId", json_each(v.bought) as bought
      where p."staffId" = ${person.id} and bought.value ->> 'at' >= p."at") as brought,
    (select coalesce(sum(${visits.purchases}), 0) from ${visits} where ${visits.shopId} = ${person.shopId}) as "all"`)
  return { promoted_members: total_promo_count, promo_orders: brought, total_contribution, store_total_orders: all }
}
