import type { Ref } from 'vue'
import { usePagedList } from '@/composables/paged-list'
import { pageTimer } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { apiGet, sendRecommendEngineFeedback } from '@/utils/api'
import { hereFields } from '@/utils/place/here'
import { listOf } from '@/utils/reply'
import { readPickedOffer } from '../offers'

const PAGE = 5
const SEEN_AFTER = 500

/** The offers of one tab, a few at a time; the backend hears which of them were on show. */
export function usePickedOffers(tab: Ref<string>) {
  const { after } = pageTimer()
  return usePagedList({
    load: page => apiGet(apiEndpoints.recommendEngineList, { page, pageSize: PAGE, type: tab.value, ...hereFields() }),
    read: readPickedOffer,
    pageSize: PAGE,
    isLast: rows => rows.length < PAGE,
    onPage: data => after(SEEN_AFTER, () => {
      for (const raw of listOf(data)) void sendRecommendEngineFeedback(readPickedOffer(raw).record_id, 'viewed')
    }),
  })
}
