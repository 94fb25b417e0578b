import { useRegion } from '@/composables/region'
import type { Region } from '@/types/place'
import type { AskedFrom } from '@/utils/ai'
import { logger } from '@/utils/log'
import { here, locate as findHere } from '@/utils/place/here'
import { ui } from '@/utils/ui'

const PATIENCE = 30000

export type Place = ReturnType<typeof usePlace>

/** Where the user is and which region they look at: questions, offers and scans carry it. */
export function usePlace() {
  const { currentRegion, showRegionPicker, choose, relocate } = useRegion()
  void lookAround()

  /** Without a position nothing is said: the backend goes by what it knows. */
  async function lookAround() {
    const before = currentRegion.value
    try {
      const region = await findHere()
      // The top bar shows where the user is, unless they have chosen a region since; one chosen earlier stays stored.
      if (region && currentRegion.value === before) currentRegion.value = region
    } catch (error) {
      logger('pages/chat/chat').error('定位失败:', error)
    }
  }

  function onRegionSelect(region: Region) {
    choose(region)
    ui.showToast(`已切换到${region.name}`)
  }

  function onRelocate() {
    showRegionPicker.value = false
    void relocate(PATIENCE)
  }

  const askedFrom = (): AskedFrom => ({ location: here.value, regionName: currentRegion.value.district })
  return { currentRegion, showRegionPicker, onRegionSelect, onRelocate, askedFrom }
}
