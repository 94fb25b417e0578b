/** The addresses of the pages that show one record of the town. */
import { withQuery } from '@/platform/request'
import type { Id } from '@/types/id'
import type { Product } from '@/types/product'
import type { BusinessType } from '@/types/shop'

const productPages: Record<BusinessType, string> = { 1: 'retail', 2: 'service', 3: 'home-service', 4: 'food' }

export const shopPage = (id: Id) => withQuery('/pages/mall/business-detail', { id })
export const postPage = (id: Id) => withQuery('/pages/community/post-detail', { id })

/** `otherwise` is the page for a kind that has none of its own. */
export function productPage(
  { id, business_id = '', business_type }: Pick<Product, 'id' | 'business_id' | 'business_type'>, otherwise: 'retail' | 'food' | 'detail' = 'retail',
) {
  const page = business_type && productPages[business_type] || otherwise
  return withQuery(`/pages/mall/product-${page}`, { id, merchantId: business_id })
}
