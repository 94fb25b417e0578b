import type { ShopId } from '../../../src/types/numbers'
import { products } from '../../catalog/products/tables'
import type { Store } from '../../core/store'
import { isServed } from './in-words'
import { piecesIn } from './lines'
import { type Order, orders } from './tables'

/**
 * What its open orders want together of things of which a shop has noted fewer: "双溪新米共订了4份，库存只有1份".
 * No order uses up that note, since it may never be fetched; after a week nobody comes for it any more.
 */
export function shortagesOf(store: Store, shopId: ShopId): (order: Order) => string[] {
  const wanted = piecesIn(store.all(orders, { shopId, state: 'booked' }).filter(order => !isServed(order)).flatMap(({ lines }) => lines))
  return order => isServed(order) ? [] : [...piecesIn(order.lines).keys()].flatMap(productId => {
    const { name, stock = Infinity } = store.find(products, productId)!
    return wanted.get(productId)! > stock ? `${name}共订了${wanted.get(productId)}份，库存只有${stock}份` : []
  })
}
