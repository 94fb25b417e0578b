import type { OwnOrder } from '@/types/order'
import { openPage, openProduct, openShop } from '@/utils/links'

/** Where the same can be had once more: its product's page, the form that books a time, or the shop when it's off sale. */
export function orderAgain({ again, proid, bid, business_name, business_type }: Pick<OwnOrder, 'again' | 'proid' | 'bid' | 'business_name' | 'business_type'>) {
  if (again === 'product' && proid) return openProduct({ id: proid, business_id: bid, business_type }, 'detail')
  return again === 'form' ? openPage('pages/mall/booking', { business_id: bid, business_name, business_type }) : openShop(bid)
}
