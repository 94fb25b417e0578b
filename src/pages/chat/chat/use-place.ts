import { shallowRef } from 'vue'
import type { Position, Region } from '@/types/town'
import type { AskedFrom } from '@/utils/ai'

export type Place = ReturnType<typeof usePlace>

/** Where the user is and which region he looks at: questions, offers and scans carry it. */
export function usePlace() {
  const userLocation = shallowRef<Position>()
  const currentRegion = shallowRef<Partial<Region>>({})
  const askedFrom = (): AskedFrom => ({ location: userLocation.value, regionName: currentRegion.value.district })
  return { userLocation, currentRegion, askedFrom }
}
