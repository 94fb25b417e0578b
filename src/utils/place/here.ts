/** Where the phone is: one place for all pages and for the backend, so that a shop is equally far everywhere. */
import { shallowRef } from 'vue'
import { on } from '@/platform/events'
import { getLocation } from '@/platform/location'
import { getStorage, setStorage } from '@/platform/storage'
import { apiEndpoints } from '@/shared/endpoints'
import { distanceBetween } from '@/shared/format'
import type { Position, Region } from '@/types/place'
import { apiPut } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { regionAt, storeFound } from './region'

const KEY = 'userLocation'
/** In metres. A phone that lies still is found a little elsewhere each time. */
const STEP = 30
const log = logger('utils/here')

/** Kept from the last run as a record, by older apps as its JSON text. */
function lastKnown(): Position | undefined {
  try {
    const stored = getStorage<string | Partial<Position>>(KEY)
    const { latitude, longitude }: Partial<Position> = (typeof stored === 'string' ? JSON.parse(stored) : stored) ?? {}
    return latitude && longitude ? { latitude, longitude } : undefined
  } catch {
    return undefined
  }
}

export const here = shallowRef(lastKnown())

/** As calls carry it; nothing while it isn't known. */
export const hereFields = () => here.value && { lat: here.value.latitude, lng: here.value.longitude }

/** The region around it, once the backend has named it. */
export const around = shallowRef<Region>()

/** Asks the phone where it is; gives the region around it, if the backend knows one. Fails when the phone can't or may not tell. */
export async function locate(options?: { patience?: number }): Promise<Region | undefined> {
  const found = await getLocation(options)
  if (!here.value || distanceBetween(here.value, found) > STEP) {
    here.value = found
    around.value = undefined
  }
  setStorage(KEY, { ...here.value, timestamp: Date.now() })
  around.value ??= await regionAt(here.value).catch(error => void log.error('地区未能查到:', error))
  if (around.value) storeFound(around.value)
  void tellHere()
  return around.value
}

/** Whom the backend knows to be where. */
let told: { token: string | null; place?: Position } = { token: authStore.getMemberToken() }

/** Most calls say nothing of the place: the backend goes by where the member was last. */
async function tellHere() {
  const token = authStore.getMemberToken()
  const place = here.value
  if (!token || !place || token === told.token && place === told.place) return
  told = { token, place }
  try {
    await apiPut(apiEndpoints.authLocation, { city_code: around.value?.region_code, district_code: around.value?.region_code, ...place }, 'member')
  } catch (error) {
    told = { token: null }
    log.error('位置未能上报:', error)
  }
}

/** Whoever logs in is where their phone is. */
export function tellAtLogin() {
  on('identity-changed', () => { if (authStore.getMemberToken() !== told.token) void tellHere() })
}
