import { apiEndpoints } from '@/shared/endpoints'
import { furtherEndpoints } from '@/shared/further-endpoints'
import { readCoupon } from '@/shared/records/coupon'
import type { Raw } from '@/shared/records/fields'
import type { FieldsOf } from '@/types/call'
import type { PagedList } from '@/types/reply'
import type { Business } from '@/types/shop'
import { apiGet } from '@/utils/api'
import { logger } from '@/utils/log'
import { hereFields } from '@/utils/place/here'
import { readBusiness } from '@/utils/records/shop'
import { listOf, succeeded } from '@/utils/reply'
import { usePagedList } from './paged-list'

interface ShopListOptions {
  /** What the list is narrowed to and sorted by; fields without a value are left out. */
  query: () => FieldsOf<'GET /api/business'>
  /** The name of the page's size in the query. */
  size?: 'pageSize' | 'per_page'
  pageSize: number
  /** Each shop shows the coupon that it offers. */
  withCoupons?: boolean
  onPage?: (data: PagedList<Raw> | undefined) => void
}

/** The town's shops, page by page. */
export function useShopList({ query, size = 'pageSize', pageSize, withCoupons, onPage }: ShopListOptions) {
  const list = usePagedList({
    load: page => apiGet(apiEndpoints.merchantList, { ...hereFields(), ...query(), page, [size]: pageSize }),
    read: readBusiness,
    pageSize,
    isLast: rows => rows.length < pageSize,
    onPage(data) {
      onPage?.(data)
      if (withCoupons) void addCoupons(listOf(data).filter(shop => shop.recommended_coupon === undefined).map(readBusiness))
    },
  })

  /** One question for all shops of a page that came without. They stand already, and do without. */
  async function addCoupons(shops: Business[]) {
    if (!shops.length) return
    try {
      const reply = await apiGet(furtherEndpoints.couponPlazaByBusinesses, { business_ids: shops.map(({ id }) => id).join() })
      if (!succeeded(reply)) return
      for (const shop of shops) {
        const coupon = reply.data?.[Number(shop.id)]
        if (coupon) list.patch(shop, { recommended_coupon: readCoupon(coupon) })
      }
    } catch (error) {
      logger('composables/shop-list').error('加载商家券失败:', error)
    }
  }
  return list
}
