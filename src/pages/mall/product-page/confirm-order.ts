import type { OrderData } from '@/types/order'
import { openPage } from '@/utils/links'

/** Hands what was chosen to the confirmation; the product page stays below it as it is. */
export const confirmOrder = (order: OrderData) => openPage('pages/mall/confirm-booking', { data: JSON.stringify(order) })
