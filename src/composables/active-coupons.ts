import { merchantGet } from '@/utils/api'
import { apiEndpoints } from '@/utils/endpoints'
import { usePagedList } from './paged-list'

/** The coupons that a shop hands out at present, to choose from. */
export const useActiveCoupons = () => usePagedList({
  load: page => merchantGet(apiEndpoints.merchantCouponList, { status: 1, page, pageSize: 50 }),
  pageSize: 50,
})
