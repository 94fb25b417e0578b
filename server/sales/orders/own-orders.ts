/** A resident's own orders, ready to be shown. */
import { couponValueText } from '../../../src/shared/coupon'
import type { Id } from '../../../src/types/id'
import type { MemberId } from '../../../src/types/numbers'
import { inYuan, yuanWords } from '../../billing/money/amounts'
import { type Product, products } from '../../catalog/products/tables'
import { shops } from '../../catalog/shops/tables'
import type { Call, Paging } from '../../core/call'
import { refuse } from '../../core/call'
import { choiceOf } from '../../core/choices'
import type { Store } from '../../core/store'
import { timeText } from '../../core/town-time'
import { couponValue, heldCoupon } from '../../promotion/coupons/record'
import { claims } from '../../promotion/coupons/tables'
import { linesText, serviceText, whenText } from './in-words'
import { dueOf } from './paid-for'
import { isBegun, orderStatus } from './status'
import { type Order, orders } from './tables'

const looks = {
  booked: { status: 10, status_color: '#FF9500' },
  done: { status: 20, status_color: '#00FF9D' },
  cancelled: { status: 30, status_color: '#8E8E93' },
}

/** The filters of the list, which are not the states of the records. */
const filters: Record<string, (order: Order) => boolean> = {
  // Its code is looked for here, however late they come.
  1: order => order.state === 'booked',
  2: isBegun,
  3: order => order.state === 'done',
  4: order => order.state === 'cancelled',
}

const ordersOf = (store: Store, memberId: MemberId) => store.all(orders, { memberId }, { order: '-createdAt' })

export function countOrders(store: Store, memberId: MemberId) {
  const own = ordersOf(store, memberId)
  const count = (filter: string) => own.filter(filters[filter]).length
  return { wait_service: count('1'), in_service: count('2'), completed: count('3'), cancelled: count('4') }
}

export function listOwnOrders(call: Call<{ user_id?: Id; status?: string } & Paging>) {
  const named = call.number('user_id')
  if (named && named !== call.member.id) refuse('只能查看自己的订单', 403)
  const fits = choiceOf(filters, call.text('status')) ?? (() => true)
  const page = call.page(ordersOf(call.store, call.member.id).filter(fits))
  return { ...page, list: page.list.map(order => ownOrderRecord(call.store, order)) }
}

export function showOwnOrder(call: Call) {
  const { store } = call
  const order = store.first(orders, { id: call.pathId(), memberId: call.member.id }) ?? refuse('订单不存在')
  const shop = store.find(shops, order.shopId)
  const claim = store.find(claims, order.claimId)
  const coupon = claim && heldCoupon(store, claim)
  return {
    ...ownOrderRecord(store, order),
    ...order.lines.length && { proname: linesText(order) },
    order_no: order.number,
    created_at: order.createdAt,
    total_amount: inYuan(order.total),
    business_id: order.shopId,
    business_address: shop?.address ?? '',
    business_phone: shop?.phone ?? '',
    business_latitude: shop?.latitude,
    business_longitude: shop?.longitude,
    address: order.address ?? '',
    remark: order.remark,
    paytime_text: timeText(orderStatus(store, order).pay.paidAt).slice(0, 16),
    discount_info: order.discount || coupon ? [{
      label: coupon?.title ?? '优惠券',
      value: order.discount ? `-¥${yuanWords(order.discount)}` : couponValueText({ discount_type: coupon!.kind, discount_value: couponValue(coupon!) }),
    }] : [],
  }
}

/** Where it can be had again: on the product's page, or on the form that books a time alone. */
function againAt({ lines }: Order, product?: Product): 'product' | 'form' | 'shop' {
  if (!lines.length) return 'form'
  return product?.onSale ? 'product' : 'shop'
}

function ownOrderRecord(store: Store, order: Order) {
  const { way, state, next, code, pay, unpriced } = orderStatus(store, order)
  const shop = store.find(shops, order.shopId)
  const [line] = order.lines
  const product = store.find(products, line?.productId)
  return {
    id: order.id,
    bid: order.shopId,
    proid: line?.productId,
    business_name: shop?.name ?? '',
    business_logo: shop?.logo ?? '',
    ...looks[order.state],
    status_text: state,
    next: next.resident, pay: pay.resident, paid: pay.paid, is_due: pay.isDue, unpriced,
    way, again: againAt(order, product), business_type: product?.type ?? shop?.type,
    proname: order.lines.map(({ name, quantity }) => quantity > 1 ? `${name}×${quantity}` : name).join('、') || '到店预约',
    propic: product?.pictures[0] ?? '',
    begintime_text: whenText(order) || (order.state !== 'booked' ? '未约定' : way === 'pickedUp' ? '营业时间内' : '待确认'),
    fwtype_text: serviceText(store, order),
    totalprice: inYuan(order.total),
    actual_pay: inYuan(dueOf(order)),
    createtime_text: timeText(order.createdAt).slice(0, 16),
    hexiao_code: code,
  }
}
