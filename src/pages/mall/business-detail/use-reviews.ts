import { ref } from 'vue'
import { apiEndpoints } from '@/shared/endpoints'
import type { Review, ReviewAggregate } from '@/types/review'
import type { Business } from '@/types/shop'
import { apiGet } from '@/utils/api'
import { logger } from '@/utils/log'
import { readReview, readReviewAggregate } from '@/utils/records/review'
import { eitherSucceeded, listOf } from '@/utils/reply'

const log = logger('pages/mall/business-detail')

/** What the shop's reviews say together, and the latest of them. */
export function useReviews() {
  const summary = ref<ReviewAggregate>()
  const latest = ref<Review[]>([])

  async function loadSummary(shop: Business) {
    const reply = await apiGet(`/api/review/agg/${shop.id}`).catch(error => log.warn('评价汇总加载失败:', error))
    const known = readReviewAggregate(reply && eitherSucceeded(reply) && reply.data || {})
    // The shop's own record knows the most important of it too.
    known.review_count ||= shop.review_count
    known.score_overall ||= shop.score_avg || shop.rating || 0
    summary.value = known
  }

  async function loadLatest(shop: Business) {
    try {
      const reply = await apiGet(apiEndpoints.reviewBusiness, { business_id: shop.id, page: 1, page_size: 3, sort: 'time' })
      if (eitherSucceeded(reply)) latest.value = listOf(reply.data).slice(0, 3).map(readReview)
    } catch (error) {
      log.warn('最新评价加载失败:', error)
    }
  }

  const load = (shop: Business) => Promise.all([loadSummary(shop), loadLatest(shop)])
  return { summary, latest, load }
}
