/** What others change of a shop, each under its name: no other folder writes the table. */
import type { ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { categoryName } from './categories'
import { type Shop, shops } from './tables'

/** What whoever opens or looks after a shop says of it. */
type Described = Pick<typeof shops.$inferSelect,
  'name' | 'type' | 'categoryId' | 'industryCode' | 'logo' | 'intro' | 'pictures' | 'phone' | 'contactName' | 'contactPhone'
  | 'address' | 'latitude' | 'longitude' | 'districtCode' | 'hours' | 'scene'>

/** A shop's number is known before the shop stands: nobody else gets it. */
export function newShopNumber(store: Store): ShopId {
  const { id } = store.add(shops, { name: '', type: 1, categoryId: 0 })
  store.remove(shops, id)
  return id
}

export function addShop(store: Store, id: ShopId, described: Pick<Described, 'name' | 'type' | 'categoryId'> & Partial<Described>) {
  store.add(shops, { ...described, id, categoryName: categoryName(described.categoryId) })
}

/** What isn't named stays; null empties a field. */
export function describeShop(store: Store, id: ShopId, described: Partial<Described>) {
  const { categoryId } = described
  store.change(shops, id, { ...described, ...categoryId !== undefined && { categoryName: categoryName(categoryId) } })
}

/** For good, or back again. */
export function closeShop(store: Store, id: ShopId, closed: boolean) {
  store.change(shops, id, { closed })
}

/** What others calculate: lists of shops are sorted and searched by it, so the shop carries it. */
export function noteCalculated(store: Store, id: ShopId, calculated: Partial<Pick<Shop, 'score' | 'reviewCount' | 'followCount' | 'likeCount' | 'monthlySales' | 'profileTags' | 'story'>>) {
  store.change(shops, id, calculated)
}

/** Somebody looked at the shop's page, or scanned its join code. */
export function countLook(store: Store, shop: Shop, at: 'viewCount' | 'joinScans') {
  store.change(shops, shop.id, { [at]: shop[at] + 1 })
}
