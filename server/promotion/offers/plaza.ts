import type { ShopId } from '../../../src/types/numbers'
import { cruises } from '../../assistants/autopilot/tables'
import { isClosed } from '../../catalog/shops/closed'
import type { Store } from '../../core/store'
import { type Coupon, coupons } from '../coupons/tables'

/** What stands on the coupon square now, of all shops or of these; a shop may have taken its offers down. */
export function plazaCoupons(store: Store, shopIds?: ShopId[]): Coupon[] {
  const hidden = new Set<number | undefined>(store.kept(cruises, { plaza: false }).map(({ shopId }) => shopId))
  const open = { plaza: true, active: true }
  const listed = shopIds ? store.all(coupons, { ...open, shopId: shopIds }) : store.kept(coupons, open)
  return listed.filter(({ shopId }) => !hidden.has(shopId) && !isClosed(store, shopId))
}
