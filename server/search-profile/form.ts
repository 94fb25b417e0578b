/** The fields of a shop's search profile, as the phone's form has them. */
import type { Call } from '../call'

const lists = [
  'service_items', 'signature_products', 'customer_highlights', 'popular_tags', 'suitable_scenarios', 'facilities', 'service_features', 'promotions_tags',
  'template_tags', 'custom_tags', 'ambiance_tags',
] as const
const texts = ['price_range', 'ambiance', 'business_hours', 'parking_info', 'brand_story', 'address', 'phone', 'promotions'] as const

/** Each flag with the words by which people look for it. */
export const flags = {
  pet_friendly: '可带宠物',
  private_room: '有包间',
  reservation_needed: '需要预约',
  delivery_available: '送货上门',
  wheelchair_accessible: '无障碍设施',
  has_wifi: '免费WiFi',
  free_parking: '免费停车',
  has_charging_station: '充电桩',
  outdoor_seating: '露天座位',
  photo_friendly: '适合拍照',
  live_music: '现场音乐',
}

type Lists = Record<typeof lists[number], string[]>
type Texts = Record<typeof texts[number], string>
export type Flag = keyof typeof flags
export type Profile = Partial<Lists & Texts & Record<Flag, 0 | 1>>

export const flagNames = Object.keys(flags) as Flag[]

/** The fields that a call carries; those that it leaves out stay as they are. */
export function readProfile(call: Call): Profile {
  const given = <Name extends string>(names: readonly Name[]) => names.filter(name => call.fields[name] !== undefined)
  return {
    ...Object.fromEntries(given(lists).map(name => [name, call.texts(name)])),
    ...Object.fromEntries(given(texts).map(name => [name, call.text(name)])),
    ...Object.fromEntries(given(flagNames).map(name => [name, Number(call.flag(name) === true)])),
  }
}

const isFilled = (value: unknown) => Array.isArray(value) ? value.length > 0 : Boolean(value)

/** What makes a profile complete, beside the photos, which the phone counts itself. */
const dimensions = [
  'service_items', 'signature_products', 'price_range', 'customer_highlights', 'popular_tags', 'suitable_scenarios', 'ambiance', 'facilities',
  'ambiance_tags', 'business_hours', 'service_features', 'promotions_tags', 'brand_story',
] as const

export const filledDimensions = (profile: Profile): string[] => dimensions.filter(name => isFilled(profile[name]))

/** Fills what is empty and replaces nothing that somebody wrote. */
export function complete(profile: Profile, found: Profile): Profile {
  const missing = Object.entries(found).filter(([name, value]) => isFilled(value) && !isFilled(profile[name as keyof Profile]))
  return { ...profile, ...Object.fromEntries(missing) }
}

/** The words by which people find the shop. */
export function searchWords(profile: Profile): string[] {
  const words = lists.flatMap(name => profile[name] ?? [])
  return [...new Set([...words, ...flagNames.filter(name => profile[name]).map(name => flags[name]), profile.ambiance ?? '', profile.parking_info ?? ''])].filter(Boolean)
}
