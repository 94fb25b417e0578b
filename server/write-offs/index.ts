/** What residents redeem at a shop's counter: each code once, and only where it belongs. */
import type { ShopId } from '../../src/types/numbers'
import { couponValueText } from '../../src/utils/coupon'
import { members } from '../accounts/tables'
import { area, flat, post } from '../area'
import { type Call, refuse } from '../call'
import { couponValue, heldCoupon } from '../coupons/record'
import { spendCoupon } from '../coupons/redeem'
import { claims } from '../coupons/tables'
import { inYuan } from '../money/amounts'
import { orders } from '../orders/tables'
import { timeText } from '../town-time'
import { writeOffs } from './tables'

/**
 * Adds the type of these answers to the shared `Areas` interface by declaration merging, so that
 * it follows the object below without being written out twice.
 */
declare module '../calls' { interface Areas { writeOff: typeof writeOffAnswers } }
export const writeOffAnswers = area({
  merchantCouponVerify: post(call => writeOff(call, 'coupon', call.text('coupon_code'))),
  merchantVerify: post(call => writeOff(call, 'order', call.text('verify_code'))),
  staffVerify: post(call => flat({ data: writeOff(call, 'order', call.text('verify_code')), message: '核销成功' })),
})

/** Takes a coupon or an order at the counter of the shop whose merchant or staff asks; says what it was, or why not. */
function writeOff(call: Call, kind: 'coupon' | 'order', code: string) {
  if (!code) refuse('请输入核销码')
  const shop = call.counterShop
  // `taken` holds the ids for the record, the rest describes what was redeemed and goes into the
  // reply. The helpers' own refusals come before their changes, and the record is added only after
  // both.
  const { taken, ...about } = kind === 'coupon' ? takeCoupon(call, shop.id, code) : takeOrder(call, shop.id, code)
  // Only a staff caller's id is noted; when the merchant redeems, `staffId` stays undefined.
  const { at } = call.store.add(writeOffs, { ...taken, shopId: shop.id, staffId: call.caller?.kind === 'staff' ? call.caller.id : undefined })
  const member = call.store.find(members, taken.memberId)
  return { ...about, member_nickname: member?.nickname ?? '', member_phone: member?.phone ?? '', used_at: timeText(at) }
}

function takeCoupon({ store }: Call, shopId: ShopId, code: string) {
  const claim = store.first(claims, { code })
  // A claim whose coupon isn't found is refused in the same words as an unknown code.
  const coupon = claim && heldCoupon(store, claim)
  if (!claim || !coupon) refuse('券码不存在，请核对后重试')
  if (coupon.shopId !== shopId) refuse('该券不是本门店发放的')
  if (claim.usedAt) refuse(`该券已于${timeText(claim.usedAt)}使用`)
  // Either bound may be absent and then doesn't limit. A claim that ends exactly now still passes,
  // as only an earlier end is refused.
  if (claim.validUntil && Date.parse(claim.validUntil) < Date.now()) refuse('该券已过期')
  if (coupon.validFrom && Date.parse(coupon.validFrom) > Date.now()) refuse('该券还未到使用时间')
  spendCoupon(store, claim.id, shopId)
  const value = couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })
  return { taken: { claimId: claim.id, memberId: claim.memberId }, coupon_name: coupon.title, discount_desc: value, coupon_code: code }
}

function takeOrder({ store }: Call, shopId: ShopId, verifyCode: string) {
  // With the shop in the lookup, another shop's order reads as unknown, whereas a coupon from
  // elsewhere is told apart and refused with a reason of its own.
  const order = store.first(orders, { verifyCode, shopId }) ?? refuse('核销码不存在，请核对后重试')
  // A code shown a second time stops here, since the first time sets the state to 'done' below.
  if (order.state === 'done') refuse('该订单已核销')
  if (order.state === 'cancelled') refuse('该订单已取消')
  store.change(orders, order.id, { state: 'done', doneAt: new Date().toISOString() })
  // A missing discount counts as 0; a total of 5000 with a discount of 500 hands 4500 to `inYuan`.
  const amount = inYuan(order.total - (order.discount ?? 0))
  return { taken: { orderId: order.id, memberId: order.memberId }, order_id: order.id, order_no: order.number, verify_code: verifyCode, amount }
}
