import { computed, ref } from 'vue'
import { useLatest } from '@/composables/latest'
import { showToast } from '@/platform/dialogs'
import { getLocation } from '@/platform/location'
import type { Business, Position } from '@/types/town'
import { fetchMerchantDetail } from '@/utils/api'
import { distanceBetween, distanceText } from '@/utils/format'
import { readBusiness, type Raw } from '@/utils/records'
import { failureText, succeeded } from '@/utils/reply'

/** The shop that the page shows, and how far it is from here. */
export function useShop() {
  const shop = ref<Business>()
  const failure = ref('')
  const here = ref<Position>()

  const distance = computed(() => {
    const { latitude, longitude } = shop.value ?? {}
    return here.value && latitude && longitude ? distanceText(distanceBetween(here.value, { latitude, longitude })) : ''
  })

  const { run: load } = useLatest(async (id: string) => {
    failure.value = ''
    if (!id) throw '商家不存在'
    const reply = await fetchMerchantDetail<Raw>(id).catch(() => { throw '加载失败' })
    if (!succeeded(reply) || !reply.data) throw failureText(reply, '商家不存在')
    return readBusiness(reply.data)
  }, loaded => { shop.value = loaded }, cause => {
    failure.value = failureText(cause, '加载失败')
    showToast({ title: failure.value })
  })

  /** Without a position the page just leaves the distance out. */
  function locate() {
    getLocation().then(place => { here.value = place }, () => {})
  }

  return { shop, distance, failure, load, locate }
}
