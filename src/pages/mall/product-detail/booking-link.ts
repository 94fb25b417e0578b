import type { Id } from '@/types/id'
import type { Product, ProductChoice, Technician } from '@/types/product'
import { pageUrl } from '@/utils/links'

/** What is chosen on the page; which of it counts depends on the kind of shop. */
export interface Chosen {
  spec?: ProductChoice
  technician?: Technician
  serviceAddress: string
  agreedPrivacy: boolean
  foodMode: 'takeout' | 'dinein'
  dineinPeople: number
  dineinTime: string
}

export const priceOf = (product: Product, { spec }: Chosen) => spec?.price ?? product.price

/** The booking form, with all that is chosen already. */
export function bookingLink(productId: Id, product: Product, chosen: Chosen): string {
  const { business_type = 1 } = product
  const isFood = business_type === 4
  const eatsThere = isFood && chosen.foodMode === 'dinein'
  const isBrought = business_type === 3 || isFood && !eatsThere
  return pageUrl('pages/mall/booking', {
    business_id: product.business_id,
    business_name: product.business_name || undefined,
    business_type,
    business_hours: product.business_hours || undefined,
    product_id: productId,
    product_name: product.name || undefined,
    price: priceOf(product, chosen) || undefined,
    spec_id: chosen.spec?.id,
    spec_name: chosen.spec?.name,
    technician_id: chosen.technician?.id,
    technician_name: chosen.technician?.name,
    food_mode: isFood ? chosen.foodMode : undefined,
    dinein_people: eatsThere ? chosen.dineinPeople : undefined,
    dinein_time: eatsThere && chosen.dineinTime || undefined,
    delivery_address: isBrought && chosen.serviceAddress || undefined,
  })
}
