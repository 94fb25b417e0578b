/** A resident pays at the counter: the order, its payment sheet, and what becomes of it. */
import { lt } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import type { Fen, ShopId, Yuan } from '../../../src/types/numbers'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { askForPayment, callOff, obstacleOf, onPaid, type Payer, returnOf } from '../../billing/wechat-pay'
import { shops } from '../../catalog/shops/tables'
import { type Backend, type Call, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { discountOf } from '../../promotion/coupons/redeem'
import { isSettled, ordersNamed, ordersToPay } from '../orders/to-pay'
import { chargeOf, openPayment, settlePayment } from './settle'
import { type Payment, payments } from './tables'

const MOST = 1e8

onPaid('payment', (backend, { referenceId: id, transactionId }) => {
  backend.store.change(payments, id, { transactionId: transactionId ?? null })
  finish(backend, backend.store.find(payments, id)!)
}, ({ store }, { referenceId }) => giveUp(store, referenceId))

const giveUp = (store: Store, id: number) => store.change(payments, { id, state: 'pending' }, { state: 'fail' })

/** What it was begun for was paid since, on another phone or sheet, or called off. */
const isPaidSince = (store: Store, { paidFor, createdAt }: Payment) => paidFor.some(part => isSettled(store, part, createdAt))

function finish(backend: Backend, payment: Payment) {
  const { store } = backend
  const { id, shopId, memberId } = payment
  if (isPaidSince(store, payment)) refuse('订单已付过或已取消')
  settlePayment(backend, payment)
  // What they had begun before isn't due any more, unless it is for an order that still is.
  for (const before of store.all(payments, [{ shopId, memberId, state: 'pending' }, lt(payments.id, id)])) {
    if (!before.paidFor.length || isPaidSince(store, before)) callOff(backend, 'payment', before.id)
  }
}

/** What is to be paid is the town's to say. Until the payment sheet says "paid", neither coupon nor balance is spent. */
interface Wanted {
  business_id: ShopId | string
  /** The whole bill. */
  amount: Fen
  coupon_id?: Id | null
  cash_deduct?: Yuan
  sub_mch_id?: string
  /** What they pay for; none for something else. */
  order_ids?: string[]
}

export function createOrder(call: Call<Wanted & Payer>) {
  const { backend, store, resident } = call
  const shop = store.find(shops, call.number('business_id')) ?? refuse('商家不存在')
  const obstacle = obstacleOf(backend, shop.id)
  if (obstacle) refuse(obstacle)
  const amount = call.number('amount') ?? 0
  if (!Number.isInteger(amount) || amount < 1 || amount > MOST) refuse('请输入正确金额')

  const claimId = call.number('coupon_id')
  const discount = claimId ? discountOf(store, claimId, { shopId: shop.id, memberId: resident.id, total: amount }) : 0
  const wanted = call.fen('cash_deduct') ?? 0
  if (wanted > balanceOf(store, walletOf('member', resident.id))) refuse('抵扣金额不能超过零钱余额')

  const whose = { shopId: shop.id, memberId: resident.id }
  const named = ordersNamed(store, call.field('order_ids'), ordersToPay(store, whose))
  const payment = openPayment(store, { ...whose, amount, claimId, discount, fromBalance: Math.min(wanted, amount - discount) }, named)
  const charge = chargeOf(payment)
  const about = { order_id: payment.id, out_trade_no: payment.number, final_amount: charge }
  if (charge) return { ...about, ...askForPayment(call, 'payment', payment.id, charge, shop.id) }
  finish(backend, payment)
  return { ...about, paid: true as const }
}

export function showOwnPayment(call: Call<{ order_id: Id; id?: Id }>) {
  const payment = call.store.first(payments, { id: call.number('order_id', 'id'), memberId: call.member.id }) ?? refuse('订单不存在')
  return orderRecord(call.store, payment)
}

const states = ['success', 'pending', 'fail'] as const

export function listOwnPayments(call: Call<{ status: string } & Paging>) {
  const state = states.find(state => state === call.text('status'))
  return call.pageOf(payments, [{ memberId: call.member.id }, state && { state }], '-id', payment => orderRecord(call.store, payment))
}

function orderRecord(store: Store, payment: Payment) {
  const shop = store.find(shops, payment.shopId)
  return {
    id: payment.id,
    business_id: payment.shopId,
    business_name: shop?.name ?? '',
    business_logo: shop?.logo ?? '',
    out_trade_no: payment.number,
    status: payment.state,
    amount: payment.amount,
    discount_amount: payment.discount,
    cash_deduct: payment.fromBalance,
    final_amount: chargeOf(payment),
    paid_at: payment.paidAt ?? '',
    created_at: payment.createdAt,
    /** Whoever paid for nothing reads where their money is. */
    returned: payment.state === 'fail' ? returnOf(store, 'payment', payment.id) ?? '' : '',
  }
}
