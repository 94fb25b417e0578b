import { ref, shallowRef } from 'vue'
import type { Region } from '@/types/place'
import { logger } from '@/utils/log'
import { locate as findHere } from '@/utils/place/here'
import { storedRegion, storeRegion } from '@/utils/place/region'

const PATIENCE = 5000

/** The region that a page looks at: the one that was chosen last, in the chat, the mall or the community. */
export function useRegion(onChange: (region: Region) => void) {
  const currentRegion = shallowRef(storedRegion())
  const showRegionPicker = ref(false)

  function choose(region: Region) {
    currentRegion.value = region
    storeRegion(region)
    onChange(region)
  }

  /** Looks where the phone is. A region that was chosen meanwhile stays. */
  async function locate() {
    const before = currentRegion.value
    try {
      const region = await findHere({ patience: PATIENCE })
      if (region && currentRegion.value === before) choose(region)
    } catch (error) {
      logger('composables/region').error('定位失败:', error)
    }
  }

  return { currentRegion, showRegionPicker, choose, locate }
}
