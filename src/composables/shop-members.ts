import { ref } from 'vue'
import { apiEndpoints } from '@/shared/endpoints'
import type { RowOf } from '@/types/call'
import { merchantGet } from '@/utils/api'
import { actingBusinessId } from '@/utils/identity/auth'
import { usePagedList } from './paged-list'

/** A resident who joined the shop, as it knows them. */
export type ShopMember = RowOf<'GET /api/merchant-member/list'>

/** Those who belong to the merchant's shop, to pick from; `search` looks by name or phone, and `away` puts first who hasn't come for longest. */
export function useShopMembers({ away = false } = {}) {
  const keyword = ref('')
  const list = usePagedList({
    load: page => merchantGet(apiEndpoints.getMerchantMembers, { merchant_id: actingBusinessId(), page, page_size: 50, keyword: keyword.value, sort: away ? 'away' : '' }),
    pageSize: 50,
  })
  function search(wanted: string) {
    keyword.value = wanted
    return list.restart()
  }
  return { list, search }
}
