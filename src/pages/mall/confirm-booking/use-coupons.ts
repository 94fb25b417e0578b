import { computed, ref, shallowRef } from 'vue'
import { useRenewed } from '@/composables/renewal'
import { apiEndpoints } from '@/shared/endpoints'
import { readUsableCoupon } from '@/shared/records/coupon'
import type { Coupon } from '@/types/coupon'
import type { Id } from '@/types/id'
import type { OrderData } from '@/types/order'
import { apiGet } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { logger } from '@/utils/log'
import { eitherSucceeded, listOf } from '@/utils/reply'
import { billOf } from './order'

/** The member's coupons that hold for the order, the best first. That one is used unless they choose otherwise. */
export function useCoupons() {
  const availableCoupons = shallowRef<Coupon[]>([])
  /** Null when they want none. */
  const choice = ref<Id | null>()
  const selectedCoupon = computed(() => availableCoupons.value.find(({ id, discount_type }) =>
    // A gift takes nothing off, and would be gone without having been handed over.
    choice.value === undefined ? discount_type !== 4 : id === choice.value))

  const { run: loadCoupons } = useRenewed(async (order: OrderData) => {
    if (!order.business_id || !authStore.isMemberLoggedIn()) return []
    const reply = await apiGet(apiEndpoints.couponsAvailable, { business_id: order.business_id, product_id: order.id, amount: billOf(order).total })
    return eitherSucceeded(reply) ? listOf(reply.data).map(readUsableCoupon) : []
  }, coupons => { availableCoupons.value = coupons }, error => logger('pages/mall/confirm-booking').error('优惠券加载失败:', error))

  const chooseCoupon = (coupon: Coupon | undefined) => { choice.value = coupon?.id ?? null }
  return { availableCoupons, selectedCoupon, loadCoupons, chooseCoupon }
}
