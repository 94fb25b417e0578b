import { shallowRef } from 'vue'
import { NETWORK_RETURNED } from '@/platform/app'
import { pageListener } from '@/platform/page'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { apiGet } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { furtherEndpoints } from '@/utils/further-endpoints'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'

interface Category { id: Id; name: string }

/**
 * What to choose from, as filters and forms take it; absent until it is known.
 * Both do without, so nothing is said when it doesn't come: it is asked for again when the network returns.
 */
function useCategories(path: string) {
  const categories = shallowRef<{ value: Id; name: string }[]>()
  async function load() {
    try {
      const reply: Reply<Category[] | { categories?: Category[]; list?: Category[] }> = await apiGet(path)
      const found = Array.isArray(reply.data) ? reply.data : reply.data?.categories ?? reply.data?.list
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

export const useServiceCategories = () => useCategories(apiEndpoints.ugcServiceCategories)
export const useJobCategories = () => useCategories(apiEndpoints.jobCategories)
export const useShopCategories = () => useCategories(apiEndpoints.brainCategories)
export const useBusinessCategories = () => useCategories(apiEndpoints.businessCategoryList)
/** Those that an applicant's shop can have. */
export const useApplicantCategories = () => useCategories(furtherEndpoints.merchantApplyCategories)
export const useProductCategories = () => useCategories(apiEndpoints.categoryList)
