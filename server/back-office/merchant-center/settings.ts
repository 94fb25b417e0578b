/** What a merchant tells of their shop; the mall and the chat show it from then on. */
import { areaList } from '@vant/area-data'
import type { Id } from '../../../src/types/id'
import { categoryName } from '../../catalog/shops/categories'
import { describeShop } from '../../catalog/shops/changes'
import { contactOf } from '../../catalog/shops/contact'
import type { BusinessType, Shop } from '../../catalog/shops/tables'
import { type Call, type MerchantCall, refuse } from '../../core/call'
import { isChoice } from '../../core/choices'
import { districtNamed } from '../../tools/geography/address'
import { placeToKeep } from '../../tools/geography/place'
import { districtAt } from '../../tools/geography/whereabouts'
import { industryFor } from './industry'

export function showProfile({ store, ownShop: shop }: MerchantCall) {
  const contact = contactOf(store, shop)
  return {
    id: shop.id,
    business_id: shop.id,
    name: shop.name,
    logo: shop.logo,
    description: shop.intro,
    category_id: shop.categoryId,
    business_type: shop.type,
    contact_name: contact.name,
    contact_phone: contact.phone,
    phone: shop.phone,
    address: shop.address,
    latitude: shop.latitude,
    longitude: shop.longitude,
    district_code: shop.districtCode,
    district_name: areaList.county_list[shop.districtCode] ?? areaList.city_list[shop.districtCode] ?? '',
    city_code: shop.districtCode && `${shop.districtCode.slice(0, 4)}00`,
    business_hours: shop.hours,
    cover_image: shop.pictures[0] ?? '',
  }
}

interface ShopForm {
  category_id?: Id
  latitude?: number
  longitude?: number
  cover_image?: string
  name: string
  logo?: string
  description?: string
  business_type?: number
  contact_name?: string
  contact_phone?: string
  phone?: string
  address?: string
  district_code?: string
  business_hours?: string
}

/** A mobile, a landline or a hotline: something that can be called. */
const lineIn = (call: MerchantCall<ShopForm>, field: 'phone' | 'contact_phone', why: string) =>
  /^(\+?\d[\d -]{4,19})?$/.test(call.text(field)) ? call.text(field) : refuse(why)

/** What comes empty was emptied; what a form leaves out stays. */
export function saveProfile(call: MerchantCall<ShopForm>) {
  const { store, ownShop: shop, fields } = call
  const categoryId = call.number('category_id') ?? shop.categoryId
  const type = call.count('经营类型', 1, 4, 'business_type') as BusinessType | undefined ?? shop.type
  if (!categoryName(categoryId)) refuse('没有这个经营类目')
  describeShop(store, shop.id, {
    name: call.text('name') || refuse('请输入店铺名称'),
    ...'logo' in fields && { logo: call.picture('logo') },
    ...'description' in fields && { intro: call.text('description') },
    categoryId,
    type,
    industryCode: industryFor(shop, type),
    ...'contact_name' in fields && { contactName: call.text('contact_name') },
    ...'contact_phone' in fields && { contactPhone: lineIn(call, 'contact_phone', '请输入正确的联系电话') },
    ...'phone' in fields && { phone: lineIn(call, 'phone', '请输入正确的客服电话') || null },
    ...'address' in fields && addressIn(call),
    ...'business_hours' in fields && { hours: call.text('business_hours') || null },
    ...'cover_image' in fields && { pictures: picturesBehind(call.picture('cover_image'), shop) },
  })
}

/** An address takes its position along; a typed one has none. */
function addressIn(call: MerchantCall<ShopForm>) {
  const address = call.text('address')
  const place = placeToKeep(call)
  const districtCode = districtIn(call) ?? (place && districtAt(call.store, place)) ?? districtNamed(address, call.ownShop.districtCode)
  return { address, latitude: place?.latitude ?? null, longitude: place?.longitude ?? null, districtCode }
}

/** The cover is the first of a shop's pictures; the others stay. */
const picturesBehind = (cover: string, { pictures }: Shop): string[] =>
  cover === pictures[0] ? pictures : [cover, ...pictures.slice(1)].filter(Boolean)

/** A shop without one would stand in no district's list. */
function districtIn(call: Call<{ district_code?: string }>): string | undefined {
  const code = call.text('district_code')
  return isChoice(areaList.county_list, code) ? code : undefined
}
