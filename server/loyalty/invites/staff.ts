/** A shop's staff bring customers by a code of their own. */
import { inYuan } from '../../billing/money/amounts'
import { categoryName } from '../../catalog/shops/categories'
import { shops } from '../../catalog/shops/tables'
import { type Call, refuse } from '../../core/call'
import { type Staff, staff } from '../../identity/accounts/tables'
import { benefitsOf } from '../members/benefits'
import { letJoin } from '../members/joining'
import { promotions } from './tables'

const promoter = (call: Call<{ code?: string }>): Staff =>
  call.store.first(staff, { staffCode: call.text('code').toUpperCase() || refuse('缺少推广码'), active: true }) ?? refuse('推广码无效')

/** Who invites, and where to. */
export function showPromoter(call: Call<{ code?: string }>) {
  const { id, name, shopId, scans } = promoter(call)
  call.store.change(staff, id, { scans: scans + 1 })
  const shop = call.store.find(shops, shopId)!
  return {
    business_id: shopId, business_name: shop.name, business_logo: shop.logo,
    business_category: categoryName(shop.categoryId), business_address: shop.address, staff_name: name,
    benefits: benefitsOf(call.store, shopId, call.maybeMember?.id),
  }
}

/** Who is a member already stays one, and gets nothing twice. */
export function joinByStaff(call: Call<{ code?: string }>) {
  const { store, resident: { id: memberId } } = call
  const { id: staffId, shopId } = promoter(call)
  const { isNew, coupon, packet } = letJoin(store, shopId, memberId, { staffId })
  store.addOnce(promotions, { shopId, staffId, memberId, isNew, packet, hasCoupon: Boolean(coupon) })
  return { ...packet && { redpacket: { amount: inYuan(packet) } }, ...coupon && { coupon: { name: coupon.title } } }
}

/** Any camera opens the link in a browser; the app's page is where it leads. */
export const openStaffLink = ({ context }: Call) =>
  context.redirect(`/#/pages/invite/staff-join?code=${encodeURIComponent(context.req.param('code') ?? '')}`)
