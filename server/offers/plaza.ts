import { coupons, type Coupon } from '../coupons/tables'
import { cruises } from '../outreach/tables'
import type { Store } from '../store'

/** What stands on the coupon square now; a shop may have taken its offers down. */
export function plazaCoupons(store: Store): Coupon[] {
  const closed = new Set<number | undefined>(store.kept(cruises, { plaza: false }).map(({ shopId }) => shopId))
  return store.all(coupons, { plaza: true, active: true }).filter(({ shopId }) => !closed.has(shopId))
}
