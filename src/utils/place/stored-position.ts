import { getLocation } from '@/platform/location'
import { getStorage, setStorage } from '@/platform/storage'

/** The last known position, stored as a record or as its JSON text. */
export function storedPosition(): { lat: number; lng: number } | undefined {
  try {
    const stored = getStorage<string | { latitude?: number; longitude?: number }>('userLocation')
    const place = typeof stored === 'string' ? JSON.parse(stored) : stored
    return place?.latitude && place.longitude ? { lat: place.latitude, lng: place.longitude } : undefined
  } catch {
    return undefined
  }
}

/** Asks the phone once where it is, when nobody has before. Without an answer everything goes on. */
export async function keepPosition() {
  if (storedPosition()) return
  const position = await getLocation().catch(() => undefined)
  if (position) setStorage('userLocation', { ...position, timestamp: Date.now() })
}
