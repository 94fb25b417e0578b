/** In which sizes a thing comes, and what each costs: "大瓶的呢", "28是多少个蛋", "有没有30个的". */
import type { Fen } from '../../../../src/types/numbers'
import { yuanWords } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { specsIn } from '../hear/choices'
import { inFigures } from '../hear/counts'
import type { Answer } from '../reply'
import { callShop } from './suggestions'

/**
 * Answers a question about sizes with each size of one product and its price. It stays silent,
 * returning undefined, so that the caller can try something else. In the pattern a count followed
 * by 人 is shut out, as "几个人" asks about people.
 */
const ASKS = /[大小][瓶盒袋包罐桶份杯号]|[大小]一?点的|(?:多少|几)(?:[个枚斤升克寸](?!人)|毫升)|什么(?:颜色|尺码|规格)/

export function tellSizes(shop: Shop, product: Product, text: string): Answer | undefined {
  const { name, specs } = product
  // One size leaves nothing to choose. Otherwise either the pattern or a size of this very product
  // in their words is enough.
  if (specs.length < 2 || !ASKS.test(text) && !specsIn(product, inFigures(text)).length) return undefined
  return { text: `${shop.name}的${name}有${specs.map(({ name, price }) => `${name}${yuanWords(price as Fen)}元`).join('、')}。`, products: [product], suggestions: callShop(shop) }
}
