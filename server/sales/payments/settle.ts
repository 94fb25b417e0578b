/** A payment from its opening to its effects: each is settled once, and moves everything that hangs on it together. */
import { randomInt } from 'node:crypto'
import type { Fen } from '../../../src/types/numbers'
import { balanceOf, moveMoney, operator, outside, walletOf } from '../../billing/money/ledger'
import { refuseClosed } from '../../catalog/shops/closed'
import { shops } from '../../catalog/shops/tables'
import { type Backend, refuse } from '../../core/call'
import type { NewRow, Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { refuseDeleted } from '../../identity/accounts/deleted'
import { commissionOn, shareProfit } from '../../onboarding/earnings/share'
import { heldCoupon } from '../../promotion/coupons/record'
import { spendCoupon } from '../../promotion/coupons/redeem'
import { claims } from '../../promotion/coupons/tables'
import { enterPayment } from '../bookkeeping/entering'
import type { Order } from '../orders/tables'
import { partsOf } from '../orders/to-pay'
import { renewVisit } from '../purchases/recalculate'
import { announcePayment } from './announce'
import { couponText } from './in-words'
import { type Payment, payments } from './tables'

/** What the channel charges. */
export const chargeOf = ({ amount, discount, fromBalance }: Payment): Fen => Math.max(0, amount - discount - fromBalance)

/** What the shop gets: its record, the announcement and its figures all name this sum. */
export const receivedOf = (payment: Payment): Fen => chargeOf(payment) + payment.fromBalance + payment.madeUp

const isOfOperator = (store: Store, claimId?: number | null) => {
  const claim = claimId ? store.find(claims, claimId) : undefined
  return claim !== undefined && !heldCoupon(store, claim)?.shopId
}

/** Moves nothing yet. The coupon, the balance and the orders that it is for must have been checked. */
export function openPayment(store: Store, payment: Omit<NewRow<typeof payments>, 'number' | 'madeUp' | 'paidFor'>, named: Order[] = []): Payment {
  const number = `P${dayOf(payment.createdAt).replaceAll('-', '')}${randomInt(1e9, 1e10)}`
  if (store.has(payments, { number })) return openPayment(store, payment, named)
  const { amount, discount = 0 } = payment
  const madeUp = isOfOperator(store, payment.claimId) ? discount : 0
  return store.add(payments, { ...payment, number, madeUp, paidFor: partsOf(store, named, { price: amount, worth: amount - discount + madeUp }) })
}

/** Why it can't be settled any more, if anything stands against it: the coupon, the balance, the payer or the shop may be gone since it was opened. */
function whyUnsettled(store: Store, { state, claimId, memberId, fromBalance }: Payment): string | undefined {
  if (state !== 'pending') return '该订单已处理'
  if (claimId && !store.has(claims, { id: claimId, usedAt: null })) return '优惠券已使用'
  if (fromBalance && (!memberId || balanceOf(store, walletOf('member', memberId)) < fromBalance)) return '零钱余额不足'
}

/** The money, the coupon and the member's history, all together. Refuses when anything of it is gone since. */
export function bookPayment(store: Store, payment: Payment, at = new Date().toISOString()): Payment {
  const obstacle = whyUnsettled(store, payment)
  if (obstacle) refuse(obstacle)
  const { id, shopId, memberId, claimId, fromBalance, madeUp } = payment
  refuseClosed(store, shopId)
  refuseDeleted(store, memberId)
  const shop = store.find(shops, shopId) ?? refuse('商家不存在')
  const about = { reason: 'payment', note: `在${shop.name}消费`, referenceId: id, at }
  store.transaction(() => {
    if (claimId) spendCoupon(store, claimId, shopId, at)
    const charge = chargeOf(payment)
    // Cash stays in the shop's own till.
    if (charge && payment.channel !== 'cash') moveMoney(store, { ...about, from: outside, to: walletOf('shop', shopId), amount: charge })
    if (fromBalance && memberId) moveMoney(store, { ...about, from: walletOf('member', memberId), to: walletOf('shop', shopId), amount: fromBalance })
    if (madeUp) moveMoney(store, { ...about, reason: 'subsidy', note: '平台券补贴', from: operator, to: walletOf('shop', shopId), amount: madeUp, owing: true })
    store.change(payments, id, { state: 'success', paidAt: at })
    renewVisit(store, shopId, memberId, at)
    enterPayment(store, { ...payment, paidAt: at }, receivedOf(payment))
    if (payment.channel !== 'cash') shareProfit(store, { kind: 'transaction', shopId, referenceId: id, amount: commissionOn(store, receivedOf(payment)), at })
  })
  return { ...payment, state: 'success', paidAt: at }
}

/** Books the payment and tells the shop's phones; gives how many hear it. */
export function settlePayment(backend: Backend, payment: Payment): number {
  bookPayment(backend.store, payment)
  return announcePayment(backend, payment.shopId, { amount: receivedOf(payment), channel: payment.channel === 'alipay' ? 'alipay' : 'wechat', about: couponText(backend.store, payment) })
}
