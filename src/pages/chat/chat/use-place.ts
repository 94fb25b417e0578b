import { ref, shallowRef } from 'vue'
import { getLocation } from '@/platform/location'
import { getStorage, setStorage } from '@/platform/storage'
import type { Position, Region } from '@/types/place'
import type { AskedFrom } from '@/utils/ai'
import { apiPut } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { regionAt, storedRegion, storeRegion } from '@/utils/place/region'
import { ui } from '@/utils/ui'

const log = logger('pages/chat/chat')

export type Place = ReturnType<typeof usePlace>

/** Where the user is and which region he looks at: questions, offers and scans carry it. */
export function usePlace() {
  const userLocation = shallowRef<Position>()
  const currentRegion = shallowRef(storedRegion())
  /** Undefined until the picker is first opened. */
  const showRegionPicker = ref<boolean>()
  void locate()

  /** Without a position nothing is said: the backend goes by what it knows. */
  async function locate() {
    const before = currentRegion.value
    try {
      const position = await getLocation()
      userLocation.value = position
      const region = await regionAt(position)
      if (!region) return
      // The top bar shows where the user is, unless he has chosen a region since; one chosen earlier stays stored.
      if (currentRegion.value === before) currentRegion.value = region
      if (!storedRegion().region_code) storeRegion(region)
      await reportPlace(region)
    } catch (error) {
      log.error('定位失败:', error)
    }
  }

  function onRegionSelect(region: Region) {
    storeRegion(region)
    currentRegion.value = region
    ui.showToast(`已切换到${region.name}`)
  }

  function onRelocate() {
    showRegionPicker.value = false
    void locate()
    ui.showToast('正在重新定位...')
  }

  const askedFrom = (): AskedFrom => ({ location: userLocation.value, regionName: currentRegion.value.district })
  return { userLocation, currentRegion, showRegionPicker, onRegionSelect, onRelocate, askedFrom }
}

/** Tells the backend once in which district a member is. */
async function reportPlace({ region_code, latitude, longitude }: Region) {
  if (!authStore.isMemberLoggedIn() || region_code === getStorage('lastSyncCity')) return
  await apiPut(apiEndpoints.authLocation, { city_code: region_code, district_code: region_code, latitude, longitude })
  setStorage('lastSyncCity', region_code)
}
