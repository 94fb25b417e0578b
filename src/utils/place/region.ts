/** The region that the user looks at: the chat, the mall and the community keep it together. */
import { getStorage, setStorage } from '@/platform/storage'
import type { Position, Region } from '@/types/place'
import { fetchDistrictByLocation } from '@/utils/api'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'

const KEY = 'currentRegion'

/** An empty record when none was chosen yet. */
export function storedRegion(): Partial<Region> {
  const text = getStorage<string>(KEY)
  if (!text) return {}
  try {
    const region: unknown = JSON.parse(text)
    if (region && typeof region === 'object') return region
  } catch (error) {
    logger('utils/region').error('地区信息无法读取:', error)
  }
  return {}
}

export function storeRegion(region: Partial<Region>) {
  setStorage(KEY, JSON.stringify(region))
}

/** The phone found it and knows where; one without a position was chosen. */
export const wasFound = ({ latitude }: Partial<Region>) => latitude !== undefined

/** Goes with the phone, unless its user has chosen a region. */
export function storeFound(region: Region) {
  const kept = storedRegion()
  if (!kept.region_code || wasFound(kept)) storeRegion(region)
}

/** The region around a position; undefined where the server knows none. */
export async function regionAt({ latitude, longitude }: Position): Promise<Region | undefined> {
  const reply = await fetchDistrictByLocation(longitude, latitude)
  if (!succeeded(reply) || !reply.data) return undefined
  const { province, city = '', district = '', adcode, city_code = `${adcode.slice(0, 4)}00`, formatted_address } = reply.data
  return {
    province,
    province_code: `${adcode.slice(0, 2)}0000`,
    city,
    city_code,
    district,
    district_code: adcode,
    name: district || city || province,
    region_code: adcode,
    full_name: formatted_address || [province, city, district].filter(Boolean).join(' '),
    latitude,
    longitude,
  }
}
