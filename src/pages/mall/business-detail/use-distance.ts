import { computed, type Ref, ref } from 'vue'
import { getLocation } from '@/platform/location'
import type { Position } from '@/types/place'
import type { Business } from '@/types/shop'
import { distanceBetween, distanceText } from '@/utils/format'

/** How far the shop is from here; empty until both places are known. */
export function useDistance(shop: Ref<Business | undefined>) {
  const here = ref<Position>()
  getLocation().then(place => { here.value = place }, () => {})

  return computed(() => {
    const { latitude, longitude } = shop.value ?? {}
    return here.value && latitude && longitude ? distanceText(distanceBetween(here.value, { latitude, longitude })) : ''
  })
}
