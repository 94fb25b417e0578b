import { shallowRef } from 'vue'
import { NETWORK_RETURNED } from '@/platform/app'
import { pageListener } from '@/platform/page'
import { apiEndpoints } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { apiGet } from '@/utils/api'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'

type Categories = readonly { id: Id; name: string }[]

/**
 * What to choose from, as filters and forms take it; absent until it is known.
 * Both do without, so nothing is said when it doesn't come: it is asked for again when the network returns.
 */
function useCategories(ask: () => Promise<Reply<Categories | { categories?: Categories; list?: Categories }>>) {
  const categories = shallowRef<{ value: Id; name: string }[]>()
  async function load() {
    try {
      const reply = await ask()
      const found = reply.data && ('length' in reply.data ? reply.data : reply.data.categories ?? reply.data.list)
      categories.value = succeeded(reply) && found ? found.map(({ id, name }) => ({ value: id, name })) : []
    } catch (error) {
      categories.value ??= []
      logger('composables/categories').error('加载分类失败:', error)
    }
  }
  void load()
  pageListener(NETWORK_RETURNED, () => { if (!categories.value?.length) void load() })
  return categories
}

export const useServiceCategories = () => useCategories(() => apiGet(apiEndpoints.ugcServiceCategories))
export const useJobCategories = () => useCategories(() => apiGet(apiEndpoints.jobCategories))
export const useShopCategories = () => useCategories(() => apiGet(apiEndpoints.brainCategories))
export const useBusinessCategories = () => useCategories(() => apiGet(apiEndpoints.businessCategoryList))
/** Those that an applicant's shop can have. */
export const useApplicantCategories = () => useCategories(() => apiGet(furtherEndpoints.merchantApplyCategories))
export const useProductCategories = () => useCategories(() => apiGet(apiEndpoints.categoryList))
