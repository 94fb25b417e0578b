/** What residents redeem at a shop's counter: each code once, and only where it belongs. */
import { isCardNumber } from '../../../src/shared/counter-codes'
import { couponValueText } from '../../../src/shared/coupon'
import type { ShopId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { area, flat, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { timeText } from '../../core/town-time'
import { members } from '../../identity/accounts/tables'
import { phoneFor } from '../../loyalty/members/membership'
import { hasBegun, hasEnded } from '../../promotion/coupons/period'
import { beginText, couponValue, giftText, heldCoupon, termsText } from '../../promotion/coupons/record'
import { spendCoupon } from '../../promotion/coupons/redeem'
import { claims } from '../../promotion/coupons/tables'
import { finishOrder } from '../orders/finish'
import { linesText, orderText, serviceText } from '../orders/in-words'
import { dueOf } from '../orders/paid-for'
import { orderCalled, orderStatus } from '../orders/status'
import { orders } from '../orders/tables'
import { renewVisit } from '../purchases/recalculate'
import { type WriteOff, writeOffs } from './tables'

declare module '../../core/calls' { interface Areas { writeOff: typeof writeOffAnswers } }
export const writeOffAnswers = area({
  merchantCouponVerify: post((call: Call<{ coupon_code: string }>) => {
    const code = call.code('coupon_code')
    // A customer shows whichever code they have. Those of coupons begin with a letter, those of orders are digits.
    return /^\d+$/.test(code) ? writeOff(call, takeOrderAsCoupon, code) : writeOff(call, takeCoupon, code)
  }),
  merchantVerify: post(takeEither),
  staffVerify: post((call: Call<{ verify_code: string }>) => {
    const data = takeEither(call)
    // Whoever typed a code reads here what to hand over, and for how much.
    return flat({ data, message: [data.order_text, data.pay, data.paid].filter(Boolean).join('\n') })
  }),
})

/** An order or a coupon: the owner, whose desk takes both, may be away. */
function takeEither(call: Call<{ verify_code: string }>) {
  const code = call.code('verify_code')
  return code.startsWith('Q') ? writeOff(call, takeCouponAsOrder, code) : writeOff(call, takeOrder, code)
}

/** Takes a coupon or an order at the counter of the shop whose merchant or staff asks; says what it was, or why not. */
function writeOff<About extends { taken: Partial<WriteOff> }>({ store, caller, counterShop: shop }: Call<object, 'merchant' | 'staff'>, take: (store: Store, shopId: ShopId, code: string) => About, code: string) {
  if (!code) refuse('请输入核销码')
  if (isCardNumber(code)) refuse('这是会员卡，由店主在商户中心的“扫码核销”里核销')
  const { taken, ...about } = take(store, shop.id, code)
  const { at } = store.add(writeOffs, { ...taken, shopId: shop.id, staffId: caller?.kind === 'staff' ? caller.id : undefined })
  // Who takes a coupon's gift was there, whatever they pay.
  if (taken.claimId) renewVisit(store, shop.id, taken.memberId, at)
  const member = store.find(members, taken.memberId)
  return { ...about, member_nickname: member?.nickname ?? '', member_phone: phoneFor(store, shop.id, member?.id), used_at: timeText(at) }
}

/** What the coupon desk shows; only an order leaves something to collect, and tells what was paid since. */
interface TakenAtDesk { taken: Partial<WriteOff>; coupon_name: string; discount_desc: string; coupon_code: string; paid?: string; is_due?: boolean }

function takeCoupon(store: Store, shopId: ShopId, code: string): TakenAtDesk {
  const claim = store.first(claims, { code })
  const coupon = claim && heldCoupon(store, claim)
  if (!claim || !coupon) refuse('券码不存在，请核对后重试')
  if (!coupon.shopId) refuse('该券不是本门店发放的，顾客在App内付款时可以使用')
  if (coupon.shopId !== shopId) refuse('该券不是本门店发放的')
  if (claim.usedAt) refuse(`该券已于${timeText(claim.usedAt)}使用`)
  if (hasEnded(claim)) refuse('该券已过期')
  if (!hasBegun(coupon)) refuse(`该券还未到使用时间，${beginText(coupon)}`)
  spendCoupon(store, claim.id, shopId)
  const value = couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })
  return { taken: { claimId: claim.id, memberId: claim.memberId }, coupon_name: coupon.title, discount_desc: `${value} · ${termsText(store, coupon)}`, coupon_code: code }
}

/** As the staff's till shows what it took. */
function takeCouponAsOrder(store: Store, shopId: ShopId, code: string) {
  const { taken, coupon_name, discount_desc } = takeCoupon(store, shopId, code)
  return { taken, coupon_name, verify_code: code, order_text: `${coupon_name}\n${discount_desc}`, pay: '', paid: '', is_due: false }
}

function takeOrderAsCoupon(store: Store, shopId: ShopId, code: string): TakenAtDesk {
  const { taken, verify_code, pay, paid, is_due } = takeOrder(store, shopId, code)
  const order = store.find(orders, taken.orderId)!
  return { taken, coupon_name: [linesText(order) || serviceText(store, order), giftText(store, order.claimId)].filter(Boolean).join('\n'), discount_desc: pay, coupon_code: verify_code, paid, is_due }
}

function takeOrder(store: Store, shopId: ShopId, code: string) {
  const order = orderCalled(store, code)
  if (order?.shopId !== shopId) refuse('核销码不存在，请核对后重试')
  if (order.state === 'done') refuse('该订单已核销')
  if (order.state === 'cancelled') refuse('该订单已取消')
  // What is still to be had for it is said as it is handed over.
  const { pay: { shop: pay, paid, isDue } } = orderStatus(store, order)
  finishOrder(store, order)
  return {
    taken: { orderId: order.id, memberId: order.memberId }, order_id: order.id, order_no: order.number, verify_code: order.verifyCode, amount: inYuan(dueOf(order)),
    pay, paid, is_due: isDue, order_text: orderText(store, order),
  }
}
