/** What lies in their cart. */
import { type Product, products } from '../../../../catalog/products/tables'
import { cartLines } from '../../../../sales/cart/tables'
import { namedIn } from '../../../records/named'
import { shopOf } from '../../find/town'
import { type Wanted, wareOf } from '../../find/wares'
import { type Own } from '../shops'
import { ofShops, ownTable } from '../table'

/**
 * The product is its row as it stands when asked, so price and onSale are those of now, not of the
 * day it was put in.
 */
export interface Line { product: Product; quantity: number }

/** What they have there is reckoned with: "青菜不要了多少". */
export const inCart = ({ town }: Own, lines: Line[]): Wanted[] => lines.flatMap(({ product, quantity }) => {
  // This can be handed any lines, so it checks the shop itself: one that isn't in the asker's town
  // is left out of the reckoning.
  const shop = shopOf(town, product.shopId)
  return shop ? [{ ware: wareOf(product, shop), count: quantity, extras: [], at: 0 }] : []
})

/**
 * For the whole line: three at 450 make 1350. The question of the dearest item goes by the price
 * of one instead.
 */
const costOf = ({ product, quantity }: Line) => product.price * quantity
export function cart(asker: Own) {
  const { store, member, town } = asker
  // A shop that they leave out isn't in town for them.
  const all = store.all(cartLines, { memberId: member.id }).flatMap(({ productId, quantity }): Line[] => {
    // A line can outlast its product. Without a row, or without its shop in town, it drops out
    // here, so the code below can count on a product.
    const product = store.find(products, productId)
    return product && shopOf(town, product.shopId) ? [{ product, quantity }] : []
  })
  return ownTable<Line>('cart', {
    ...ofShops(asker, all, ({ product }) => product.shopId), called: '购物车里', unit: '样个种件份', isSum: true,
    said: /购物车里?|东西|(?:够[^，]{0,2}|免费)送[^，]{0,4}|送不送|运费|起送/,
    // The quantity is told from two up; a single one goes by its name alone.
    named: text => namedIn(text, all, ({ product }) => product.name), call: ({ product, quantity }) => `${product.name}${quantity > 1 ? `×${quantity}` : ''}`,
    traits: [{ said: /有货|还卖/, called: '有货', not: '下架了', is: ({ product }) => product.onSale }, { said: /下架了?/, called: '下架了', is: ({ product }) => !product.onSale }],
    values: [
      { said: /钱|价|一共/, called: '一共', isPlain: true, unit: '元块', most: '最贵', least: '最便宜', of: costOf },
      { said: /最?[贵便]/, called: '', unit: '元块', most: '最贵', least: '最便宜', isEach: true, of: ({ product }) => product.price },
      { said: /[份件]/, called: '', unit: '份件', most: '最多', least: '最少', of: ({ quantity }) => quantity },
    ],
  })
}
