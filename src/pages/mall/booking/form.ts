/** What a direct booking holds, and how each kind of shop wants it sent. */
import { decoded, type Query } from '@/platform/page'
import { apiEndpoints as at } from '@/shared/endpoints'
import type { FieldsOf } from '@/types/call'

interface BookingForm {
  businessId: string
  businessName: string
  businessType: number
  businessHours: string
  productId: string
  productName: string
  /** Yuan, as it came. */
  price: string
  specId: string
  specName: string
  technicianId: string
  technicianName: string
  foodMode: string
  deliveryType: 'self' | 'delivery'
  bookingDate: string
  bookingTime: string
  personCount: number
  contactPhone: string
  contactAddress: string
  door: string
  remark: string
}

/** Starts with what the page that leads here has chosen already. */
export function readForm(query: Query): BookingForm {
  const given = (key: string) => decoded(query[key]) ?? ''
  const [, bookingDate = '', bookingTime = ''] = /^(?:(\d{4}-\d\d-\d\d) )?(\d\d:\d\d)$/.exec(given('dinein_time')) ?? []
  return {
    businessId: given('business_id'),
    businessName: given('business_name'),
    businessType: parseInt(given('business_type')) || 1,
    businessHours: given('business_hours'),
    productId: given('product_id'),
    productName: given('product_name'),
    price: given('price'),
    specId: given('spec_id'),
    specName: given('spec_name'),
    technicianId: given('technician_id'),
    technicianName: given('technician_name'),
    foodMode: given('food_mode') || 'dinein',
    deliveryType: 'self',
    bookingDate,
    bookingTime,
    personCount: query.dinein_people ? parseInt(query.dinein_people) || 2 : 1,
    contactPhone: '',
    contactAddress: given('delivery_address'),
    door: '',
    remark: '',
  }
}

export type ServiceType = 'home' | 'takeout' | 'delivery'

/** For what somebody comes to the customer; nothing when the customer comes to the shop. */
export function serviceTypeOf({ businessType, foodMode, deliveryType }: BookingForm): ServiceType | undefined {
  if (businessType === 3) return 'home'
  if (businessType === 4 && foodMode === 'takeout') return 'takeout'
  return businessType === 1 && deliveryType === 'delivery' ? 'delivery' : undefined
}

/** A table is booked by itself: what was chosen before, and its price, don't go with it. */
export const isTable = ({ businessType, foodMode }: BookingForm) => businessType === 4 && foodMode !== 'takeout'

type BookingPath = typeof at.bookingRetail | typeof at.bookingService | typeof at.bookingHome | typeof at.bookingFoodTakeaway | typeof at.bookingFoodBooking

/** Nothing for a kind of shop that doesn't exist. */
export function orderOf(form: BookingForm): { path: BookingPath; body: FieldsOf<`POST ${BookingPath}`> } | undefined {
  const contactAddress = form.contactAddress + form.door.trim()
  const when = {
    business_id: form.businessId, booking_date: form.bookingDate, booking_time: form.bookingTime, remark: form.remark, contact_phone: form.contactPhone || undefined,
  }
  const service = { ...when, product_id: form.productId, spec_id: form.specId, total_amount: Number(form.price) || undefined }
  switch (form.businessType) {
    case 1: return {
      path: at.bookingRetail,
      body: { ...service, delivery_type: form.deliveryType, ...form.deliveryType === 'delivery' && { contact_address: contactAddress } },
    }
    case 2: return { path: at.bookingService, body: { ...service, person_count: form.personCount, technician_id: form.technicianId || undefined } }
    case 3: return { path: at.bookingHome, body: { ...service, service_address: contactAddress } }
    case 4: return form.foodMode === 'takeout'
      ? { path: at.bookingFoodTakeaway, body: { ...when, product_id: form.productId, spec_id: form.specId, delivery_address: contactAddress, total_amount: Number(form.price) || 0 } }
      : { path: at.bookingFoodBooking, body: { ...when, guests: form.personCount } }
  }
}
