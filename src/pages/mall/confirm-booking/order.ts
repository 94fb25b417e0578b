/** What is ordered, what it costs, and how the backend wants to hear it. */
import type { Fields } from '@/platform/request'
import type { Coupon } from '@/types/coupon'
import type { FoodMode, OrderData } from '@/types/order'
import { couponDiscount } from '@/utils/coupon'
import { fenToYuan } from '@/utils/format'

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

/** In fen, as the backend reckons too. */
export function billOf({ price, quantity = 1, addonTotal = 0 }: OrderData, coupon?: Coupon) {
  const goods = Math.round(price * 100) * quantity
  const extras = Math.round(addonTotal * 100) * quantity
  const total = goods + extras
  const discount = coupon ? Math.round(couponDiscount(coupon, total / 100) * 100) : 0
  return { goods, extras, total, discount, toPay: total - discount }
}

export interface Contact { phone: string; address: string; latitude: number | null; longitude: number | null }

export function bodyOf(order: OrderData, contact: Contact, coupon: Coupon | undefined): Fields {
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
      address: (isDelivered(order) ? contact.address : order.address) || '',
      contact_phone: contact.phone,
      phone: order.phone || contact.phone,
      totalPrice: fenToYuan(billOf(order, coupon).toPay),
    },
  }
}

const foodModes: Record<FoodMode, string> = { takeout: '外卖配送', dinein: '堂食预订', pickup: '到店自取' }

/** "138****0001"; what is too short to be a number stays as it is. */
export const maskPhone = (phone: string) => phone.length < 7 ? phone : `${phone.slice(0, 3)}****${phone.slice(7)}`

/** What was chosen, in the words of its kind of shop. */
export function factsOf(order: OrderData): { name: string; value: string }[] {
  const { foodMode, bookingDate, bookingTime } = order
  const rows: Record<number, [name: string, value: string | false | null | undefined][]> = {
    1: [['配送方式', order.deliveryType === 'self' ? '到店自取' : '同城配送'], ['规格', order.spec?.name]],
    2: [['预约日期', bookingDate], ['预约时间', bookingTime], ['选择技师', order.technician_id ? '已选' : '']],
    3: [['上门日期', bookingDate], ['上门时间', bookingTime], ['服务地址', order.address || '未填写'], ['联系电话', order.phone && maskPhone(order.phone)]],
    4: [
      ['用餐方式', foodMode && foodModes[foodMode]], ['预约日期', bookingDate], [foodMode === 'pickup' ? '取餐时间' : '用餐时间', bookingTime],
      ['用餐人数', order.people ? `${order.people} 人` : ''], ['口味偏好', order.taste], ['加料', order.addons?.join('、')],
    ],
  }
  return [...rows[order.business_type] ?? [], ['备注', order.note] as const].flatMap(([name, value]) => value ? [{ name, value }] : [])
}
