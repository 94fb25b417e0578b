/*
 * Holds the region in view and the phone's position. A stored region that has a name is used at
 * once; otherwise `locate` starts right away and passes what it finds to `choose`, which stores it
 * and then calls `onChange`.
 */
import { ref, shallowRef } from 'vue'
import { getLocation } from '@/platform/location'
import type { Position, Region } from '@/types/place'
import { logger } from '@/utils/log'
import { regionAt, storedRegion, storeRegion } from '@/utils/town/region'

const PATIENCE = 5000
const nationwide: Partial<Region> = { name: '全国', province: '', city: '', district: '' }

/** The region that the feeds show: the one that was looked at last, else where the phone is. */
export function useRegion(onChange: () => void) {
  const currentRegion = shallowRef(storedRegion())
  const userLocation = shallowRef<Position>()
  const showRegionPicker = ref(false)
  if (!currentRegion.value.name) void locate()

  function choose(region: Region) {
    currentRegion.value = region
    storeRegion(region)
    onChange()
  }

  /** A region that was chosen meanwhile stays. */
  async function locate() {
    const before = currentRegion.value
    try {
      const position = await getLocation({ patience: PATIENCE })
      userLocation.value = position
      const region = await regionAt(position)
      // Compares the objects themselves: `choose` puts another one in place, so a choice made
      // during the wait shows here.
      if (region && currentRegion.value === before) choose(region)
    } catch (error) {
      logger('pages/community/community').error('定位失败:', error)
      // Set directly and not through `choose`, so this fallback is not stored and `onChange` is
      // not called.
      if (!currentRegion.value.name) currentRegion.value = nationwide
    }
  }

  return { currentRegion, userLocation, showRegionPicker, choose, locate }
}
