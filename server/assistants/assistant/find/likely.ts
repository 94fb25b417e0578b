/** A city sells too much to weigh all of it against a sentence while others wait: there the index of words chooses first. */
import type { Product } from '../../../catalog/products/tables'
import { searchAmong } from '../../../catalog/shops/search'
import { keptWith } from '../../../core/kept-with'
import type { Store } from '../../../core/store'
import { vocabulary } from '../../../tools/hearing/needs'
import { isTelling, plainly, wordsIn } from '../../../tools/hearing/words'
import type { Town } from './town'

/** So many are weighed in a moment. */
const MANY = 3000

/** One question is weighed several times: the index is asked once. */
const keep = keptWith<readonly Product[]>()

/** Those with which a sentence may have to do. */
export function productsLike({ store, town }: { store: Store; town: Pick<Town, 'products'> }, text: string): readonly Product[] {
  const { products } = town
  if (products.length <= MANY) return products
  const said = wordsIn(plainly(text))
  const words = [...said.filter(word => word.length > 1 && isTelling(word)), ...vocabulary().in(said).flatMap(({ means }) => means.found)]
  if (!words.length) return []
  const wanted = [...new Set(words)]
  return keep(town, wanted.join(), () => searchAmong(store, 'product', products, [wanted], MANY / 10).map(({ row }) => row))
}
