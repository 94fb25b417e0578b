import { distanceBetween, distanceText } from '@/shared/format'
import type { Business } from '@/types/shop'
import { here } from './here'

/** How far a shop is from here; else the backend's own words or its number, which some pages read as metres and others as kilometres. */
export function shopDistance(shop: Pick<Business, 'latitude' | 'longitude' | 'juli' | 'distance'>, unit: 'm' | 'km' = 'm'): string {
  const { juli, distance } = shop
  const known = here.value && distanceText(distanceBetween(here.value, shop)) || juli
  if (known || !distance) return known
  return unit === 'km' ? `${distance}km` : distanceText(distance)
}
