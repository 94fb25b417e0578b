/** What lies in a resident's cart, by shop, and whether it is enough to be brought. */
import type { Fen } from '../../../../src/types/numbers'
import { inYuan } from '../../../billing/money/amounts'
import { products } from '../../../catalog/products/tables'
import { cartLines } from '../../../sales/cart/tables'
import type { Question } from '../abilities/ability'
import type { Answer } from '../answer'
import { linesOf } from '../find/lines'
import { shopOf } from '../find/town'
import { waresAt } from '../find/wares'
import { waresMeant } from '../hear/wanted'
import { lines } from '../tell/lines'
import { opens } from '../tell/suggestions'
import { askedOf } from './asked'
import { yuan } from './rows'
import { type Own, shopCalled } from './shops'

/**
 * Answers questions about what lies in the asker's cart. Cart lines are joined with their products
 * once, and the answers draw on that list, narrowed to a shop that is named or left out. The
 * checks run from narrow to broad: dearest or cheapest item, one named product, an empty cart,
 * then a list by shop with totals. Sums are kept in fen and turned into yuan to compare them with
 * the delivery thresholds in the shops' own texts.
 */
const myCart = opens('购物车', '/pages/mall/cart')
const ASKS = /多少|几|够|有什么|有哪些|哪|一共|有没有|有货|最[贵便]/
const FREE = /满(\d+)元?[^，。]{0,4}(?:免费)?送/

/** Nothing where they ask how the cart works. */
export function tellCart(asker: Own, question: Question): Answer | undefined {
  const { store, town, member } = asker
  const { said, shop } = askedOf(asker, question)
  if (!ASKS.test(said.about) || /怎么|没了|不见|丢|共用|两个人/.test(said.about)) return undefined
  // A shop that they leave out isn't in town for them.
  const all = store.all(cartLines, { memberId: member.id }).flatMap(({ productId, quantity }) => {
    const product = store.find(products, productId)
    // A line whose product isn't found drops out here, so it counts neither in the list nor in any
    // sum.
    return product && shopOf(town, product.shopId) ? [{ product, quantity, sum: product.price * quantity }] : []
  })
  const meant = shop(all.map(({ product }) => product.shopId), said.about)
  const refused = said.without ? shop(undefined, said.without)?.shop.id : undefined
  // Leaving a shop out wins over naming one: once refused is set, meant is ignored. With neither,
  // the whole cart stays.
  const there = all.filter(({ product }) => refused ? product.shopId !== refused : !meant || product.shopId === meant.shop.id)
  const [dearest] = there.toSorted((a, b) => b.product.price - a.product.price)
  // Compares the price of one piece, not the line's sum. In an empty cart dearest is undefined,
  // and the question falls through to the answer for an empty cart.
  if (dearest && /最[贵便]/.test(said.about)) {
    const { product } = said.about.includes('最贵') ? dearest : there.toSorted((a, b) => a.product.price - b.product.price)[0]
    return { text: `${product.name}，${yuan(product.price)}，${shopCalled(store, product.shopId)}的。`, suggestions: [myCart] }
  }
  // "鸡蛋有几份"
  const { wanted: [thing] } = waresMeant(waresAt(asker), question.words.replace('购物车', ' '))
  // Delivery depends on a shop's total, so such questions skip the single product and go on to the
  // list by shop.
  if (thing && !/送|运费/.test(said.about)) {
    const line = there.find(({ product }) => product.id === thing.ware.product?.id)
    return { text: line ? `${/有货/.test(said.about) ? line.product.onSale ? '有货，' : '现在下架了，' : /几|多少/.test(said.about) ? '' : '有，'}${line.quantity}份：${line.product.name}，${yuan(line.sum)}。` : `购物车里没有${thing.ware.name}。`, suggestions: [myCart] }
  }
  if (!there.length) return { text: `购物车里${meant ? `没有${meant.shop.name}的东西` : '现在是空的'}。`, suggestions: [myCart] }
  const sumOf = (some: typeof all) => some.reduce((sum, line) => sum + line.sum, 0) as Fen
  const shopIds = [...new Set(there.map(({ product }) => product.shopId))]
  const told = shopIds.map(id => {
    const own = there.filter(({ product }) => product.shopId === id)
    const sum = sumOf(own)
    const seller = shopOf(town, id)
    const line = /送|运费|起送/.test(said.about) && seller ? linesOf(seller, town).find(({ text }) => FREE.test(text))?.text : undefined
    // Stays 0 when no text of the shop gives a threshold, which the next line tells as "not
    // written". "满39元免费送" gives 39.
    const least = Number(FREE.exec(line ?? '')?.[1] ?? 0)
    // With 39 as the threshold and 3250 fen in the cart, 39 - 32.5 leaves 6.5元 to go. Rounding to
    // hundredths removes the tail that floating-point subtraction can leave.
    const delivery = !/送|运费|起送/.test(said.about) ? '' : !least ? '，送不送、要多少钱店里没写' : inYuan(sum) >= least ? `，够了，${line}` : `，不够，${line}，还差${Math.round((least - inYuan(sum)) * 100) / 100}元`
    return { text: `${shopCalled(store, id)}：${own.map(({ product: { name }, quantity }) => `${name}${quantity > 1 ? `×${quantity}` : ''}`).join('、')}，${yuan(sum)}${delivery}`, delivery }
  })
  const [one] = told
  // With a single shop the delivery verdict opens the answer, without its leading comma, and is
  // cut from the shop's own line below so that it isn't told twice.
  const first = told.length === 1 && one.delivery ? `${one.delivery.slice(1)}。` : ''
  return { text: `${first}购物车里${told.length > 1 ? `一共${yuan(sumOf(there))}` : `${yuan(sumOf(there))}`}：${lines(told, ({ text }) => first ? text.replace(one.delivery, '') : text)}`, suggestions: [myCart] }
}
