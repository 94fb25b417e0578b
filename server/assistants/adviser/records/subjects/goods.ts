/** What the shop sells: each with its price, its stock, and how much of it was sold. */
import type { Product } from '../../../../catalog/products/tables'
import type { Days } from '../../../../tools/hearing/period'
import { money } from '../../ability'
import { productsApart } from '../../named'
import type { Asked } from '../../question'
import { chosenFrom, isLeftOut } from '../goods'
import { onShelf } from '../shelf'
import { soldOn } from '../sold'
import type { Figure, Subject, Trait } from './subject'

/**
 * Lets products be picked, ranked and summed by price, stock and sales. Every figure or trait
 * about selling goes through this one count: the product's own sales without days, or soldOn's
 * tally for the days, where a product that is missing from it sold 0.
 */
const soldOf = ({ id, sales }: Product, asked: Asked, days?: Days) => days ? soldOn(asked, days).get(id) ?? 0 : sales

/**
 * The second pattern hears that something did not sell, yet its test is true for what did sell:
 * the negation is not part of whose. A listPrice counts only when it is above the price.
 */
const traits: Trait<Product>[] = [
  { said: /(?:写了?|有|标了?)?(?:原价|划线价)(?:划掉)?的?|(?:划掉|打折)的/, what: () => '写了原价', whose: () => ({ listPrice, price }) => Boolean(listPrice) && listPrice! > price },
  { said: /(?:一[份个杯件][^，,]{0,2})?(?<!有)没(?!在)[^，,]{0,3}(?:卖[^，,的]{0,3}|销量)/, what: () => '卖出过', whose: (asked, days) => product => soldOf(product, asked, days) > 0 },
]

/**
 * Without a listPrice the saving is 0; 18 marked down to 15 gives 3. Unset stock ranks as 0 but is
 * told as 没设库存, so a real 0 stays apart from it. Money taken is the count sold times the present
 * price: 4 at 15 make 60. "卖了多少钱" is kept out of the last pattern by (?!钱).
 */
const figures: Figure<Product>[] = [
  { said: /便宜多少|差价|原价/, asked: /便宜多少/, called: '便宜', most: '便宜得最多', least: '便宜得最少', of: ({ price, listPrice }) => (listPrice ?? price) - price, tell: (value, { listPrice, price }) => `${money(listPrice ?? price)}减到${money(price)}，便宜${money(value)}` },
  { said: /库存|存货|还?剩|还有/, asked: /(?:库存|还?剩|还有)[^，,]{0,3}(?:多少|几)/, called: '库存', unit: '份杯件个', most: '库存最多', least: '库存最少', of: ({ stock }) => stock ?? 0, tell: (value, { stock }) => typeof stock === 'number' ? `还有${value}份` : '没设库存' },
  { said: /[价贵]|便宜/, asked: /什么价|售价|多少钱一/, called: '售价', unit: '元', most: '最贵', least: '最便宜', of: ({ price }) => price, tell: money },
  { said: /[赚收挣]|营业额|多少钱/, asked: /[赚收挣卖]了?[^，,]{0,3}(?:多少钱|钱)/, called: '收了', unit: '元', most: '收得最多', least: '收得最少', of: (product, asked, days) => soldOf(product, asked, days) * product.price, tell: money, isSum: true },
  { said: /卖|销|走|[杯份]/, asked: /(?:卖|销|走)[^，,]{0,4}(?:多少(?!钱)|几)(?![种样款])/, called: '卖了', unit: '份杯件个', most: '卖得最好', least: '卖得最少', of: soldOf, tell: value => `${value}份`, isSum: true },
]

/**
 * Products that are left out go before chosenFrom sees the list. Index.ts also uses a copy with
 * another alone for questions about the shelf, so a change here reaches both.
 */
export const ofGoods: Subject<Product> = {
  unit: '款', called: '', traits, figures, name: ({ name }) => name, all: asked => chosenFrom(asked, onShelf(asked).filter(product => !isLeftOut(asked, product))),
  named: ({ store, shop, said: { about } }) => productsApart(store, shop, about), alone: ['trait', 'sum'], without: '在柜台直接付的不记买了什么。',
}
