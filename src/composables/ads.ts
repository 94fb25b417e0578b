import { shallowRef } from 'vue'
import { useOfferClaim } from '@/composables/offer-claim'
import { apiEndpoints } from '@/shared/endpoints'
import { readOffer } from '@/shared/records/coupon'
import type { Coupon } from '@/types/coupon'
import type { Position } from '@/types/place'
import { apiGet } from '@/utils/api'
import { listOf, succeeded } from '@/utils/reply'
import { useRenewed } from './renewal'

const ADS = 3
const ROWS_BETWEEN = 5

/** Offers of nearby shops between the rows of a list, and the way to claim one. Without them the list goes on. */
export function useAds() {
  const ads = shallowRef<Coupon[]>([])
  const way = useOfferClaim()

  const { run: load } = useRenewed(
    ({ latitude, longitude }: Partial<Position>) => apiGet(apiEndpoints.recommendEngineAdSuggestions, { limit: ADS, ...latitude && { latitude, longitude } }),
    reply => { if (succeeded(reply) && reply.data) ads.value = listOf(reply.data).map(readOffer) },
  )

  /** One after every fifth row, as long as there are some. */
  const adAfter = (index: number): Coupon | undefined => (index + 1) % ROWS_BETWEEN ? undefined : ads.value[(index + 1) / ROWS_BETWEEN - 1]

  return { way, load, adAfter }
}
