/** The fields of a shop's search profile, as the phone's form has them. */
import { facilities, type Facility } from '../../../src/shared/facilities'
import { inFen } from '../../billing/money/amounts'
import type { Call } from '../../core/call'

/** What tells residents most comes first; what it sells stands on its menu. */
const lists = [
  'customer_highlights', 'popular_tags', 'facilities', 'service_features', 'suitable_scenarios', 'custom_tags', 'template_tags', 'ambiance_tags',
  'service_items', 'signature_products', 'promotions_tags',
] as const
const texts = ['price_range', 'ambiance', 'business_hours', 'parking_info', 'brand_story', 'address', 'phone', 'promotions'] as const

type Lists = Record<typeof lists[number], string[]>
type Texts = Record<typeof texts[number], string>
export type Profile = Partial<Lists & Texts & Record<Facility, 0 | 1>>

export const flagNames = Object.keys(facilities) as Facility[]

/** The fields that a call carries; those that it leaves out stay as they are. */
export function readProfile(call: Call<Profile>): Profile {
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

/** What one pays there: "30-60元/人" means 45. "9-19元/杯" doesn't say. */
export function perHead({ price_range = '' }: Profile) {
  const told = price_range.split(/[，；。,;]/).find(part => /人均|[/／每][人位]/.test(part))
  const [least, most = least] = told?.match(/\d+(\.\d+)?/g) ?? []
  return least ? inFen((Number(least) + Number(most)) / 2) : null
}

/** The words by which people find the shop. */
export function searchWords(profile: Profile): string[] {
  const words = lists.flatMap(name => profile[name] ?? [])
  const ticked = flagNames.filter(name => profile[name]).map(name => facilities[name])
  return [...new Set([...profile.popular_tags ?? [], ...ticked, ...words, profile.ambiance ?? '', profile.parking_info ?? ''])].filter(Boolean)
}
