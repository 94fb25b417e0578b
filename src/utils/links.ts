/** The ways to the app's pages. A route that the app doesn't have doesn't compile. */
import { navigateTo, redirectTo, reLaunch } from '@/platform/navigation'
import { type Fields, withQuery } from '@/platform/request'
import type { RoutePath } from '@/routes'
import type { Id } from '@/types/id'
import type { Product } from '@/types/product'
import type { Business, BusinessType } from '@/types/shop'
import { sendAhead } from './ahead'

/** A page's address, for what is shared or led back to. Each value is encoded, absent ones are left out. */
export const pageUrl = (route: RoutePath, query: Fields = {}) => withQuery(`/${route}`, query)

/** Opens a page on top of this one. */
export const openPage = (route: RoutePath, query?: Fields) => navigateTo(pageUrl(route, query))
/** Opens a page in place of this one. */
export const redirectPage = (route: RoutePath, query?: Fields) => redirectTo(pageUrl(route, query))
/** Closes all pages and opens one. */
export const relaunchPage = (route: RoutePath, query?: Fields) => reLaunch(pageUrl(route, query))

/** A shop by its id, or by what a card knows of it, which is drawn at once. */
export function openShop(shop: Id | Business) {
  const url = pageUrl('pages/mall/business-detail', { id: typeof shop === 'object' ? shop.id : shop })
  if (typeof shop === 'object') sendAhead(url, shop)
  return navigateTo(url)
}
export const openPost = (id: Id) => openPage('pages/community/post-detail', { id })

type ProductPage = 'retail' | 'service' | 'home-service' | 'food' | 'detail'
const productPages: Record<BusinessType, ProductPage> = { 1: 'retail', 2: 'service', 3: 'home-service', 4: 'food' }

/** `otherwise` is the page for a kind that has none of its own. */
export function openProduct(
  product: Pick<Product, 'id' | 'business_id' | 'business_type'> | Product, otherwise: 'retail' | 'food' | 'detail' = 'retail',
) {
  const { id, business_id = '', business_type } = product
  const url = pageUrl(`pages/mall/product-${business_type && productPages[business_type] || otherwise}`, { id, merchantId: business_id })
  if ('images' in product && 'tags' in product) sendAhead(url, product)
  return navigateTo(url)
}
