/** What is ordered, what it costs, and how the backend wants to hear it. */
import { couponDiscount } from '@/shared/coupon'
import { fenToYuan } from '@/shared/format'
import type { Coupon } from '@/types/coupon'
import type { OrderData } from '@/types/order'

/** Fails when the text is no record. */
export function readOrder(text: string | undefined): OrderData {
  const order = JSON.parse(text!) as OrderData
  const count = (value: unknown) => Number(value) || 0
  return {
    ...order, price: count(order.price), addonTotal: count(order.addonTotal), quantity: count(order.quantity) || 1,
    business_type: count(order.business_type) as OrderData['business_type'],
  }
}

/** Somebody carries it to the customer, who says here where to; a service at home has its address already. */
export const isDelivered = ({ business_type, foodMode, deliveryType }: OrderData) =>
  business_type === 4 && foodMode === 'takeout' || business_type === 1 && deliveryType !== 'self'

/** In fen, as the backend calculates too. */
export function billOf({ price, quantity = 1, addonTotal = 0 }: OrderData, coupon?: Coupon) {
  const goods = Math.round(price * 100) * quantity
  const extras = Math.round(addonTotal * 100) * quantity
  const total = goods + extras
  const discount = coupon ? Math.round(couponDiscount(coupon, total / 100) * 100) : 0
  return { goods, extras, total, discount, toPay: total - discount }
}

export interface Contact { phone: string; address: string; door: string; latitude: number | null; longitude: number | null }

export function bodyOf(order: OrderData, contact: Contact, coupon: Coupon | undefined) {
  const { business_type, deliveryType, spec, quantity, bookingDate, bookingTime, technician_id, foodMode, people, taste, addons, note = '' } = order
  const { latitude, longitude } = contact
  return {
    product_id: order.id,
    business_id: order.business_id,
    delivery_type: isDelivered(order) ? 'delivery' : 'self',
    remark: note,
    coupon_record_id: coupon?.id ?? null,
    extra_info: {
      business_type, deliveryType, latitude, longitude, spec, quantity, bookingDate, bookingTime, technician_id, foodMode, people, taste, addons, note,
      address: (isDelivered(order) ? contact.address + contact.door.trim() : order.address) || '',
      contact_phone: contact.phone,
      phone: order.phone || contact.phone,
      totalPrice: fenToYuan(billOf(order, coupon).toPay),
    },
  }
}
