import { shallowRef } from 'vue'
import type { Id } from '@/types/id'
import type { Reply } from '@/types/reply'
import { apiGet } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { logger } from '@/utils/log'
import { succeeded } from '@/utils/reply'

interface Category { id: Id; name: string }

/** What to choose from, as filters and forms take it; absent until it is known. Both do without, so nothing is said when it doesn't come. */
function useCategories(path: string) {
  const categories = shallowRef<{ value: Id; name: string }[]>()
  apiGet(path).then((reply: Reply<Category[] | { categories?: Category[]; list?: Category[] }>) => {
    const found = Array.isArray(reply.data) ? reply.data : reply.data?.categories ?? reply.data?.list
    categories.value = succeeded(reply) && found ? found.map(({ id, name }) => ({ value: id, name })) : []
  }).catch(error => {
    categories.value = []
    logger('composables/categories').error('加载分类失败:', error)
  })
  return categories
}

export const useServiceCategories = () => useCategories(apiEndpoints.ugcServiceCategories)
export const useJobCategories = () => useCategories(apiEndpoints.jobCategories)
export const useShopCategories = () => useCategories(apiEndpoints.brainCategories)
export const useBusinessCategories = () => useCategories(apiEndpoints.businessCategoryList)
export const useProductCategories = () => useCategories(apiEndpoints.categoryList)
