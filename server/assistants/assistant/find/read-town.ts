/** Puts a whole town into words before anybody asks: in a city others would wait for the first who does. */
import { shops } from '../../../catalog/shops/tables'
import type { Store } from '../../../core/store'
import { linesOf } from './lines'
import { productsOf, townOf } from './town'
import { wareOf } from './wares'

export function readTown(store: Store) {
  const town = townOf(store)
  // Whoever offers coupons asks for closed ones, too.
  store.kept(shops)
  for (const shop of town.shops) {
    linesOf(shop, town)
    for (const product of productsOf(town, shop.id)) wareOf(product, shop)
  }
}
