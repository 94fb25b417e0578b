import { ref, shallowRef } from 'vue'
import type { Region } from '@/types/place'
import type { AskedFrom } from '@/utils/ai'
import { logger } from '@/utils/log'
import { here, locate } from '@/utils/place/here'
import { storedRegion, storeRegion } from '@/utils/place/region'
import { ui } from '@/utils/ui'

const log = logger('pages/chat/chat')

export type Place = ReturnType<typeof usePlace>

/** Where the user is and which region he looks at: questions, offers and scans carry it. */
export function usePlace() {
  const currentRegion = shallowRef(storedRegion())
  /** Undefined until the picker is first opened. */
  const showRegionPicker = ref<boolean>()
  void lookAround()

  /** Without a position nothing is said: the backend goes by what it knows. */
  async function lookAround() {
    const before = currentRegion.value
    try {
      const region = await locate()
      if (!region) return
      // The top bar shows where the user is, unless he has chosen a region since; one chosen earlier stays stored.
      if (currentRegion.value === before) currentRegion.value = region
      if (!storedRegion().region_code) storeRegion(region)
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
    void lookAround()
    ui.showToast('正在重新定位...')
  }

  const askedFrom = (): AskedFrom => ({ location: here.value, regionName: currentRegion.value.district })
  return { currentRegion, showRegionPicker, onRegionSelect, onRelocate, askedFrom }
}
