import { ref, shallowRef, watch } from 'vue'
import type { Region } from '@/types/place'
import { logger } from '@/utils/log'
import { around, locate as findHere } from '@/utils/place/here'
import { storedRegion, storeRegion, wasFound } from '@/utils/place/region'
import { ui } from '@/utils/ui'

const PATIENCE = 5000

/** The region that a page looks at: the one that was chosen last, in the chat, the mall or the community; else the one around the phone. */
export function useRegion(onChange: (region: Region) => void = () => {}) {
  const currentRegion = shallowRef(storedRegion())
  /** Undefined until it is first opened. */
  const showRegionPicker = ref<boolean>()

  function show(region: Region) {
    currentRegion.value = region
    onChange(region)
  }

  function choose(region: Region) {
    storeRegion(region)
    show(region)
  }

  /** Looks where the phone is, and tells whether it knows. A region that was chosen meanwhile stays. */
  async function locate(patience = PATIENCE): Promise<boolean> {
    const before = currentRegion.value
    try {
      const region = await findHere({ patience })
      if (region && currentRegion.value === before) choose(region)
      return Boolean(region)
    } catch (error) {
      logger('composables/region').error('定位失败:', error)
      return false
    }
  }

  /** The same for somebody who asked for it in the picker: they hear what came of it, and have its list when nobody knows the place. */
  async function relocate(patience?: number) {
    ui.showToast('正在重新定位...')
    if (await locate(patience)) return
    showRegionPicker.value = true
    ui.showToast('没有找到您在的地区，请在列表里选择', { inBar: true })
  }

  // While the page is open, the phone may be found elsewhere.
  watch(around, region => {
    if (region && wasFound(currentRegion.value) && region.region_code !== currentRegion.value.region_code) show(region)
  })

  return { currentRegion, showRegionPicker, choose, locate, relocate }
}
