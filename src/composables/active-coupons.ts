import { apiEndpoints } from '@/shared/endpoints'
import { merchantGet } from '@/utils/api'
import { usePagedList } from './paged-list'

/** The coupons that a shop hands out at present, to choose from. */
export const useActiveCoupons = () => usePagedList({
  load: page => merchantGet(apiEndpoints.merchantCouponList, { status: 1, page, pageSize: 50 }),
  pageSize: 50,
})
