/** The profile by which a shop is found, as its page edits it. */
import { facilities, type Facility } from '@/shared/facilities'
import { isRecord, type Raw, readList } from '@/shared/records/fields'

const listFields = [
  'service_items', 'signature_products', 'customer_highlights', 'popular_tags', 'suitable_scenarios', 'facilities', 'service_features', 'promotions_tags',
  'template_tags', 'custom_tags', 'enriched_fields',
] as const
const textFields = ['price_range', 'ambiance', 'business_hours', 'parking_info', 'brand_story', 'address', 'phone', 'promotions'] as const

type ListField = typeof listFields[number]
export const flagNames = Object.keys(facilities) as Facility[]

export interface StorePhoto { url: string; caption: string; order: number; isCover: boolean }

/** What the page doesn't know stays in it and goes back unchanged. */
export type StoreSearchProfile
  = Raw & Record<ListField, string[]> & Record<typeof textFields[number], string> & Record<Facility, number> & { store_photos: StorePhoto[] }

const fields = <Name extends string, Value>(names: readonly Name[], read: (name: Name) => Value) =>
  Object.fromEntries(names.map(name => [name, read(name)])) as Record<Name, Value>

export const readFlag = (value: unknown) => Number(Boolean(value))

export function readProfile(raw: Raw): StoreSearchProfile {
  return {
    ...raw,
    ...fields(listFields, name => Array.isArray(raw[name]) ? [...raw[name] as string[]] : raw[name] ? [String(raw[name])] : []),
    ...fields(textFields, name => raw[name] && raw[name] !== '暂无' ? String(raw[name]) : ''),
    ...fields(flagNames, name => readFlag(raw[name])),
    store_photos: readList(raw.store_photos).filter(isRecord).map(readPhoto).sort((a, b) => a.order - b.order),
  }
}

const readPhoto = ({ url, caption, order, isCover }: Raw): StorePhoto =>
  ({ url: String(url ?? ''), caption: String(caption ?? ''), order: Number(order) || 0, isCover: Boolean(isCover) })

export const numbered = (photos: StorePhoto[]) => photos.map((photo, order) => ({ ...photo, order }))

const ofTheServer = ['id', 'business_id', 'created_at', 'updated_at', 'ai_enriched', 'ai_enriched_at', 'enriched_fields']

export function bodyOf(profile: StoreSearchProfile): Raw {
  const { template_tags, custom_tags, store_photos } = profile
  const body: Raw = { ...profile, ambiance_tags: [...template_tags, ...custom_tags], store_photos: numbered(store_photos) }
  for (const name of ofTheServer) delete body[name]
  return body
}

export const DIMENSIONS = 14

/** The album counts as one, unless the backend has counted it already. */
export const enrichedCount = ({ enriched_fields, store_photos }: StoreSearchProfile) =>
  enriched_fields.length + Number(store_photos.length > 0 && !enriched_fields.includes('store_photos'))

export const scoreOf = (profile: StoreSearchProfile) => Math.round(enrichedCount(profile) / DIMENSIONS * 100)
