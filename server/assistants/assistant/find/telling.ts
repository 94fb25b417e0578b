/** What shops tell of what somebody looks for: each of their lines is weighed, as when one of them is asked. */
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Asker } from '../asker'
import type { Search } from '../hear/search'
import { shareIn } from './line-that-answers'
import { linesOf } from './lines'

export interface Telling {
  shop: Shop
  /** What they sell, where the line is of that. */
  product?: Product
  /** How much of the question it tells. */
  share: number
}

/** What is called by its kind needs no other word. */
const KIND = 0.3

/** What tells most of it comes first. */
export function tellingOf({ town }: Pick<Asker, 'town'>, { asked, need }: Search, shops: readonly Shop[]): Telling[] {
  const all = shops.flatMap(shop => linesOf(shop, town).flatMap(line => line.from === 'post' ? [] : { line, shop, product: line.from === 'goods' ? line.goods![0] : undefined }))
  const share = shareIn(all.map(({ line }) => line), asked)
  const isKind = (product?: Product) => need?.found.some(word => product?.name.includes(word))
  return all.map(({ line, shop, product }) => ({ shop, product, share: share(line) + (isKind(product) ? KIND : 0) })).sort((a, b) => b.share - a.share)
}
