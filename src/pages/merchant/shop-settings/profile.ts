/** What a merchant tells of their shop, as the form holds it and as it goes out. */
import type { DataOf } from '@/types/call'
import type { Id } from '@/types/id'
import type { ShopPlace } from '@/types/place'
import type { BusinessType } from '@/types/shop'

export interface ShopProfile extends ShopPlace {
  name: string
  logo: string
  description: string
  category_id: Id
  business_type: BusinessType
  contact_name: string
  contact_phone: string
  phone: string
  business_hours: string
  cover_image: string
}
export interface ShopForm extends ShopProfile { open_time: string; close_time: string; /** Only shown. */ district_name: string }

export function readProfile(data: DataOf<'GET /api/merchant-dashboard/profile'>): ShopForm {
  const hours = (data.business_hours || '').split('-').map(time => time.trim())
  const [open_time, close_time] = hours.length === 2 ? hours : ['', '']
  return {
    name: data.name || '',
    logo: data.logo || '',
    description: data.description || '',
    category_id: data.category_id || '',
    business_type: data.business_type || 1,
    contact_name: data.contact_name || '',
    contact_phone: data.contact_phone || '',
    phone: data.phone || '',
    address: data.address || '',
    latitude: data.latitude || 0,
    longitude: data.longitude || 0,
    district_code: data.district_code || '',
    city_code: data.city_code || '',
    district_name: data.district_name || '',
    business_hours: data.business_hours || '',
    cover_image: data.cover_image || '',
    open_time,
    close_time,
  }
}

/** Hours that are no simple pair stay as they are until both new ones are picked. */
export const profileOf = ({ open_time, close_time, district_name: _, ...profile }: ShopForm): ShopProfile =>
  open_time && close_time ? { ...profile, business_hours: `${open_time}-${close_time}` } : profile
