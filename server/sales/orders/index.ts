/** Orders, as the pages of the mall send them: each in words of its own. */
import { randomInt } from 'node:crypto'
import { FARTHEST_DAYS, missedText } from '../../../src/shared/booking-days'
import type { Id } from '../../../src/types/id'
import type { Fen, ShopId, Yuan } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import { CLOSED, type Shop, shops } from '../../catalog/shops/tables'
import { area, get, post, sameAs } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { oneLine } from '../../core/text'
import { DAY, dayOf, isDay } from '../../core/town-time'
import { beginText } from '../../promotion/coupons/record'
import { discountOf, spendCoupon } from '../../promotion/coupons/redeem'
import { giftsBegin, giveGifts } from './gifts'
import { agreeOn, cartOf, type Choice, linesOf } from './lines'
import { listOwnOrders, showOwnOrder } from './own-orders'
import { listShopOrders } from './shop-orders'
import { bookedText } from './status'
import { type Order, type OrderLine, orders } from './tables'
import { technicianOf } from './technician'

declare module '../../core/calls' { interface Areas { order: typeof orderAnswers } }
export const orderAnswers = area({
  bookingSubmit: post((call: Call<NestedBooking>) => book(withExtras(call))),
  bookingRetail: sameAs('bookingSubmit'),
  bookingService: post((call: Call<Booking>) => book(call)),
  bookingHome: sameAs('bookingService'),
  bookingFoodTakeaway: post((call: Call<Booking>) => book(call, true)),
  bookingFoodBooking: post((call: Call<Booking>) => book(call)),
  // The shop's merchant sees what was ordered from them, a resident their own orders.
  bookingList: get((call: Call<{ user_id?: Id; status?: string } & Paging>) => call.caller?.kind === 'merchant' && !call.field('user_id') ? listShopOrders(call) : listOwnOrders(call)),
}, {
  'GET /api/booking/:id': showOwnOrder,
})

const FARTHEST = (FARTHEST_DAYS + 1) * DAY
const MOST_PEOPLE = 99
/** Enough for all who order at their tables by a shop's Wi-Fi. */
const STRANGERS_ORDERS_AN_HOUR = 60
const ORDERS_AN_HOUR = 20
const LONGEST_ADDRESS = 200

/** What somebody orders. Each page has its own names for it. */
interface Booking extends BookedTime, Contact, Choice {
  business_id?: ShopId | string
  /** A cart's lines. */
  products?: Choice[]
  delivery_type?: string
  people?: Id
  person_count?: Id
  guests?: Id
  technician_id?: Id
  remark?: string
  note?: string
  coupon_record_id?: Id
  total_amount?: Yuan
  totalPrice?: Yuan | string
}

interface NestedBooking extends Booking { extra_info?: { [Name in keyof Booking]?: Booking[Name] | null } }

interface BookedTime {
  booking_date?: string
  bookingDate?: string
  booking_time?: string
  bookingTime?: string
}

interface Contact {
  contact_phone?: string
  phone?: string
  address?: string
  contact_address?: string
  service_address?: string
  delivery_address?: string
}

/** The confirmation page puts most of what was chosen one level deeper. */
function withExtras(call: Call<NestedBooking>): Call<Booking> {
  const extras = call.field('extra_info')
  return extras && typeof extras === 'object' ? call.with({ ...call.fields, ...extras }) : call
}

function book(call: Call<Booking>, brought = call.text('delivery_type') === 'delivery') {
  const { store, maybeMember: member } = call
  const shop = store.find(shops, call.number('business_id')) ?? refuse('商家不存在')
  if (shop.closed) refuse(CLOSED)
  if (!shop.open) refuse('商家暂停营业，暂不能预订')
  const lines = linesOf(call, shop)
  // Who orders from the cart says only what they want: the rest is agreed on in the shop.
  const isAgreedLater = cartOf(call) !== undefined
  const type = store.find(products, lines[0]?.productId)?.type ?? shop.type
  const total = lines.reduce((sum, { price, quantity }) => sum + price * quantity, 0)
  const verifyCode = newCode(store)

  const when = timeOf(call, shop, !isAgreedLater && (type === 2 || type === 3))
  const wanted = {
    ...when,
    technicianId: technicianOf(call, shop, { lines, ...when }),
    ...contactOf(call, !isAgreedLater && (brought || type === 3)),
    people: call.count('人数', 1, MOST_PEOPLE, 'people', 'person_count', 'guests'),
    remark: oneLine(call.text('remark', 'note')).slice(0, 200),
  }
  // A time in the shop can be booked by itself; nothing can't be brought.
  if (!lines.length && (brought || !wanted.day)) refuse('请选择商品')
  const coupon = redeem(call, shop, lines, total)
  agreeOn(call, lines, total - (coupon.discount ?? 0))
  call.limitStrangers('orders', STRANGERS_ORDERS_AN_HOUR)
  call.limitLogin('orders', ORDERS_AN_HOUR)
  const order = store.add(orders, {
    number: `${dayOf().replaceAll('-', '')}${verifyCode}`,
    verifyCode, type, lines, total, ...wanted,
    shopId: shop.id,
    memberId: member?.id,
    ...coupon,
  })
  const gifts = giveGifts(store, order).map(({ title }) => title)
  return { order_id: order.id, order_no: order.number, verify_code: verifyCode, gifts, gifts_begin: beginText({ validFrom: giftsBegin(order) }), ...bookedText(store, order) }
}

function newCode(store: Store): string {
  const verifyCode = String(randomInt(1e7, 1e8))
  return store.has(orders, { verifyCode }) ? newCode(store) : verifyCode
}

function timeOf(call: Call<BookedTime>, shop: Shop, needed: boolean): Pick<Order, 'day' | 'time'> {
  const day = call.text('booking_date', 'bookingDate')
  const time = call.text('booking_time', 'bookingTime')
  if (needed && !(day && time)) refuse('请选择预约时间')
  if (!day) return {}
  const end = Date.parse(`${day}T${time || '23:59'}`)
  if (!isDay(day) || time && !/^\d\d:\d\d$/.test(time) || Number.isNaN(end)) refuse('预约时间有误')
  if (end > Date.now() + FARTHEST) refuse('只能预约一年以内的时间')
  const missed = missedText(shop.hours ?? '', day, time)
  if (missed) refuse(missed)
  return { day, time: time || undefined }
}

/** Who books can be called about it: by the number that they gave for it, else by their own. */
function contactOf(call: Call<Contact>, needed: boolean): Pick<Order, 'phone' | 'address'> {
  const phone = call.text('contact_phone', 'phone') || call.maybeMember?.phone
  if (phone ? !/^1\d{10}$/.test(phone) : needed) refuse('请输入正确的手机号')
  if (!needed) return { phone }
  const address = oneLine(call.text('address', 'contact_address', 'service_address', 'delivery_address')) || refuse('请输入地址')
  // Cut off, it would lose the number of the door.
  if (address.length > LONGEST_ADDRESS) refuse(`地址最多${LONGEST_ADDRESS}字`)
  return { phone, address }
}

/** Uses up the coupon that the member chose. */
function redeem(call: Call<{ coupon_record_id?: Id }>, shop: Shop, lines: OrderLine[], total: Fen): Pick<Order, 'claimId' | 'discount'> {
  const claimId = call.number('coupon_record_id')
  if (!claimId) return {}
  const discount = discountOf(call.store, claimId, { shopId: shop.id, memberId: call.member.id, total, productIds: lines.map(({ productId }) => productId) })
  spendCoupon(call.store, claimId, shop.id)
  return { claimId, discount }
}
