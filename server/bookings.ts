/** Bookings, as the pages of the mall send them: each in words of its own. */
import { randomInt } from 'node:crypto'
import { couponDiscount } from '../src/utils/coupon'
import { dayText } from '../src/utils/format'
import { area, post, sameAs } from './area'
import { Call, refuse } from './call'
import { giveCoupon } from './coupons'
import { couponValue, fen, hasClaimed, isClaimable, placeOf, yuan } from './records'
import type { BookedItem, Booking, Member, Shop } from './town'

export const bookings = area({
  bookingSubmit: post(call => book(withExtras(call))),
  bookingRetail: sameAs('bookingSubmit'),
  bookingService: post(call => book(call)),
  bookingHome: sameAs('bookingService'),
  bookingFoodTakeaway: post(call => book(call, true)),
  bookingFoodBooking: post(call => book(call)),
})

const A_MINUTE = 60000

/** The confirmation page puts most of what was chosen one level deeper. */
function withExtras(call: Call): Call {
  const extras = call.field('extra_info')
  return extras && typeof extras === 'object' ? new Call(call.backend, call.context, { ...call.fields, ...extras }, call.caller) : call
}

function book(call: Call, brought = call.text('delivery_type') === 'delivery') {
  const { store, maybeMember: member } = call
  const shop = store.find('shops', call.number('business_id')) ?? refuse('商家不存在')
  const items = itemsOf(call, shop)
  const type = store.find('products', items[0]?.productId)?.type ?? shop.type
  const total = items.reduce((sum, { price, quantity }) => sum + price * quantity, 0)
  const verifyCode = newCode(call)

  const wanted = {
    ...timeOf(call, type === 2 || type === 3),
    ...contactOf(call, brought || type === 3),
    people: call.number('people', 'person_count', 'guests'),
    technicianId: call.number('technician_id'),
    remark: call.text('remark', 'note').slice(0, 200),
  }
  const booking = store.add('bookings', {
    number: `${dayText(new Date()).replaceAll('-', '')}${verifyCode}`,
    verifyCode, type, items, total, ...wanted,
    shopId: shop.id,
    memberId: member?.id,
    ...redeem(call, shop, total),
    state: 'booked',
    createdAt: new Date().toISOString(),
  })
  if (member) giveGifts(call, items, member)
  return { order_id: booking.id, order_no: booking.number, verify_code: verifyCode }
}

function newCode({ town }: Call): string {
  for (;;) {
    const code = String(randomInt(1e7, 1e8))
    if (!town.bookings.some(({ verifyCode }) => verifyCode === code)) return code
  }
}

/** A cart's lines, or the one product that was chosen. What they cost is the town's to say. */
function itemsOf(call: Call, shop: Shop): BookedItem[] {
  const lines = call.field('products')
  if (Array.isArray(lines)) return lines.map(line => itemOf(new Call(call.backend, call.context, { ...line }, call.caller), shop))
  return call.field('product_id') ? [itemOf(call, shop)] : []
}

function itemOf(line: Call, shop: Shop): BookedItem {
  const product = line.store.find('products', line.number('product_id'))
  if (!product?.onSale || product.shopId !== shop.id) refuse('商品不存在或已下架')
  const { specs = [], addons = [] } = product
  const specId = Number(line.field('spec_id') ?? (line.field('spec') as { id?: unknown } | undefined)?.id)
  const spec = specId ? specs.find(({ id }) => id === specId) ?? refuse('所选规格已下架') : undefined
  const extras = line.texts('addons').map(name => addons.find(addon => addon.name === name) ?? refuse('所选加料已下架'))
  return {
    productId: product.id,
    name: product.name,
    choices: [spec?.name ?? '', line.text('taste'), ...extras.map(({ name }) => name)].filter(Boolean),
    price: extras.reduce((sum, { price }) => sum + price, spec?.price ?? product.price),
    quantity: Math.max(1, Math.trunc(line.number('quantity') ?? 1)),
  }
}

function timeOf(call: Call, needed: boolean): Pick<Booking, 'day' | 'time'> {
  const day = call.text('booking_date', 'bookingDate')
  const time = call.text('booking_time', 'bookingTime')
  if (needed && !(day && time)) refuse('请选择预约时间')
  if (!day) return {}
  const end = Date.parse(`${day}T${time || '23:59'}`)
  if (Number.isNaN(end)) refuse('预约时间有误')
  if (end < Date.now() - A_MINUTE) refuse('预约时间已过，请重新选择')
  return { day, time: time || undefined }
}

function contactOf(call: Call, needed: boolean): Pick<Booking, 'phone' | 'address' | 'place'> {
  const phone = call.text('contact_phone', 'phone') || call.maybeMember?.phone
  if (!needed) return { phone }
  if (!phone || !/^1\d{10}$/.test(phone)) refuse('请输入正确的手机号')
  const address = call.text('address', 'contact_address', 'service_address', 'delivery_address') || refuse('请输入地址')
  return { phone, address, place: call.field('latitude') ? placeOf(call) : undefined }
}

/** Uses up the coupon that the member chose. */
function redeem(call: Call, shop: Shop, total: number): Pick<Booking, 'claimId' | 'discount'> {
  const claimId = call.number('coupon_record_id')
  if (!claimId) return {}
  const claim = call.store.find('claims', claimId)
  const coupon = call.store.find('coupons', claim?.couponId)
  if (!claim || !coupon || claim.memberId !== call.member.id || (coupon.shopId && coupon.shopId !== shop.id)) refuse('优惠券不可用')
  if (claim.usedAt || (claim.validUntil && Date.parse(claim.validUntil) < Date.now())) refuse('优惠券已使用或已过期')
  if (total < coupon.minSpend) refuse('未达到优惠券的使用门槛')
  claim.usedAt = new Date().toISOString()
  const value = { discount_type: coupon.kind, discount_value: couponValue(coupon), min_amount: yuan(coupon.minSpend) }
  return { claimId, discount: fen(couponDiscount(value, yuan(total))) }
}

/** Some products bring a coupon with each booking, as long as there are any. */
function giveGifts({ store }: Call, items: BookedItem[], member: Member) {
  for (const { productId } of items) {
    const gift = store.find('coupons', store.find('products', productId)?.giftCouponId)
    if (gift && isClaimable(gift) && !hasClaimed(store, gift, member)) giveCoupon(store, gift, member.id)
  }
}
