import { ref, shallowRef } from 'vue'
import { useLatest } from '@/composables/latest'
import { apiEndpoints } from '@/shared/endpoints'
import type { Raw } from '@/shared/records/fields'
import type { Product } from '@/types/product'
import type { PagedList, Reply } from '@/types/reply'
import type { Business } from '@/types/shop'
import { apiGet } from '@/utils/api'
import { behaviorTracker } from '@/utils/behavior-tracker'
import { logger } from '@/utils/log'
import { readProduct } from '@/utils/records/product'
import { readBusiness } from '@/utils/records/shop'
import { listOf, succeeded } from '@/utils/reply'
import { ui } from '@/utils/ui'

const MOST = 20

/** What a word finds; the last search counts. */
export function useSearch() {
  const keyword = ref('')
  const productList = shallowRef<Product[]>([])
  const businessList = shallowRef<Business[]>([])
  /** Only of this word one can say that it found nothing. */
  const searched = ref('')

  const { run, loading, cancel } = useLatest(
    (kind: 'product' | 'business', _word: string) => apiGet(kind === 'product'
      ? apiEndpoints.productDetail
      : apiEndpoints.merchantList, { keyword: keyword.value, page: 1, per_page: MOST }),
    (reply: Reply<PagedList<Raw>>, kind, word) => {
      if (!succeeded(reply)) return
      searched.value = word
      if (kind === 'product') productList.value = listOf(reply.data).map(readProduct)
      else businessList.value = listOf(reply.data).map(readBusiness)
    },
    error => {
      logger('pages/mall/search').error('搜索失败:', error)
      ui.showToast('搜索失败')
    },
  )

  function search(kind: 'product' | 'business', word: string) {
    behaviorTracker.search(word)
    return run(kind, word)
  }

  function clearResults() {
    cancel()
    productList.value = []
    businessList.value = []
  }
  return { keyword, searched, loading, productList, businessList, search, clearResults }
}
