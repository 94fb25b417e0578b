/** Where residents go: their phones report the shops at whose counters they stand. */
import { fenToYuan } from '../../../src/shared/format'
import type { ShopId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import { noteWhereabouts } from '../../identity/accounts/changes'
import { couponRecord, hasClaimed, openCouponsOf } from '../../promotion/coupons/record'
import { ordersToPay, toPayRecord } from '../orders/to-pay'
import { noteStanding } from '../purchases/recalculate'
import { footprints } from './tables'

declare module '../../core/calls' { interface Areas { footprint: typeof footprintAnswers } }
export const footprintAnswers = area({
  authLocationFromBusiness: post(standAtCounter),
  memberFootprintMerchants: get(listFootprints),
})

/** Who pays at a shop is there. They read what they have still to pay. */
function standAtCounter(call: Call<{ business_id: ShopId | string }>) {
  const { store, member } = call
  const { id, latitude, longitude } = store.find(shops, call.number('business_id')) ?? refuse('商家不存在')
  if (latitude !== undefined && longitude !== undefined) noteWhereabouts(store, member.id, { lastPlace: { latitude, longitude } })
  noteStanding(store, id, member.id)
  return { to_pay: ordersToPay(store, { shopId: id, memberId: member.id }).map(order => toPayRecord(store, order)) }
}

/** Where a resident has spent money, and what the shop offers them to come again. */
function listFootprints(call: Call<{ type?: number | string; keyword?: string } & Paging>) {
  const { store, member } = call
  const type = call.number('type')
  const keyword = call.text('keyword')
  const been = store.all(footprints, { memberId: member.id }, { order: '-lastAt' }).filter(({ spent }) => spent > 0).flatMap(footprint => {
    const shop = store.find(shops, footprint.shopId)
    return shop && (!type || shop.type === type) && shop.name.includes(keyword) ? [{ footprint, shop }] : []
  })
  const page = call.page(been)
  return {
    ...page,
    list: page.list.map(({ footprint, shop }) => {
      const coupon = openCouponsOf(store, shop.id).find(coupon => !hasClaimed(store, coupon, member))
      return {
        business_id: shop.id, business_name: shop.name, business_logo: shop.logo, business_type: shop.type,
        visit_count: footprint.visits, total_amount: fenToYuan(footprint.spent), last_visit_time: footprint.lastAt,
        return_coupon: coupon && couponRecord(store, coupon, member),
      }
    }),
  }
}
