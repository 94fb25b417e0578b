import type { Business } from '@/types/shop'
import { distanceText } from '@/utils/format'

/** How far a shop is: the backend's own words, else its number, which some pages read as metres and others as kilometres. */
export function shopDistance({ juli, distance }: Pick<Business, 'juli' | 'distance'>, unit: 'm' | 'km'): string {
  if (juli || !distance) return juli
  return unit === 'km' ? `${distance}km` : distanceText(distance)
}
