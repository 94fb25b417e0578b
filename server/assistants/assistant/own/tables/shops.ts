/** The shops that they follow or like, and what lies in their cart. */
import { couponLine } from '../../../../../src/shared/coupon'
import { distanceBetween } from '../../../../../src/shared/format'
import { type Product, products } from '../../../../catalog/products/tables'
import type { Shop } from '../../../../catalog/shops/tables'
import { shopsOf } from '../../../../loyalty/resident-center/interactions'
import { cartLines } from '../../../../sales/cart/tables'
import { source } from '../../../records/answer'
import { money } from '../../../records/measure'
import { namedIn } from '../../../records/named'
import { isOpenAt } from '../../find/choose'
import { linesOf } from '../../find/lines'
import { hoursWords } from '../../tell/shop-words'
import { offersAt } from '../../tell/suggestions'
import { byShop, type Own, shopName, shopsIn } from '../shops'

export function followed(asker: Own, question: string) {
  const { store, member, now, place } = asker
  const [kind, did] = /点赞|赞过|喜欢/.test(question) ? ['like', '点赞'] as const : ['follow', '关注'] as const
  const all = shopsOf(store, member.id, kind).map(({ shop }) => shop)
  return source<Shop>('followed', {
    called: `${did}的店`, unit: '家个', said: /关注|收藏|点?赞过?|喜欢|店里?|现在/, rows: () => all, who: ({ id }) => id, nameOf: ({ id }) => shopName(asker, id), people: text => shopsIn(asker, () => all.map(({ id }) => id))(text).map(named => ({ ...named, name: '' })), call: ({ name }) => name,
    traits: [{ said: /开着?门?的?|营业/, called: '开着', not: '关着门', is: shop => isOpenAt(shop, now) }, { said: /优惠|券|活动/, called: '有能领的券', is: shop => offersAt(shop, asker).length > 0 }],
    values: place ? [{ said: /[远近]|离我?/, called: '离你', unit: '米', most: '最远', least: '最近', isEach: true, of: shop => Math.round(distanceBetween(place, shop)) }] : [],
    facts: [{ said: /几点[^，]*|开到[^，]*/, of: shop => hoursWords(shop, now) }, { said: /什么优惠|什么券/, of: shop => offersAt(shop, asker).map(couponLine).join('、') }],
  })
}

interface Line { product: Product; quantity: number }

const FREE = /满(\d+)元?[^，。]{0,4}(?:免费)?送/

/** Whether it is enough to be brought, shop by shop. */
function deliveryOf({ town }: Own, rows: Line[]): string {
  return [...new Set(rows.map(({ product }) => product.shopId))].flatMap(id => {
    const shop = town.shops.find(shop => shop.id === id)
    const line = shop && linesOf(shop, town).find(({ text }) => FREE.test(text))?.text
    const missing = Number(FREE.exec(line ?? '')?.[1]) * 100 - rows.reduce((sum, { product, quantity }) => product.shopId === id ? sum + product.price * quantity : sum, 0)
    return shop ? `，${shop.name}${!line ? '送不送没写' : missing > 0 ? `不够送，还差${money(missing)}（${line}）` : `够了（${line}）`}` : []
  }).join('')
}

export function cart(asker: Own, question: string) {
  const { store, member, town } = asker
  // A shop that they leave out isn't in town for them.
  const all = store.all(cartLines, { memberId: member.id }).flatMap(({ productId, quantity }): Line[] => {
    const product = store.find(products, productId)
    return product && town.shops.some(({ id }) => id === product.shopId) ? [{ product, quantity }] : []
  })
  return source<Line>('cart', {
    called: '购物车里', unit: '样个种件份', isSum: true, said: /购物车里?|东西|(?:够[^，]{0,2}|免费)送[^，]{0,4}|送不送|运费|起送/, rows: () => all, named: text => namedIn(text, all, ({ product }) => product.name),
    who: ({ product }) => product.shopId, nameOf: ({ product }) => shopName(asker, product.shopId), people: shopsIn(asker, () => all.map(({ product }) => product.shopId)), call: ({ product, quantity }) => `${product.name}${quantity > 1 ? `×${quantity}` : ''}`,
    traits: [{ said: /有货|还卖|下架/, called: '有货', not: '下架了', is: ({ product }) => product.onSale }],
    values: [
      { said: /钱|价|一共/, called: '一共', isPlain: true, unit: '元块', most: '最贵', least: '最便宜', of: ({ product, quantity }) => product.price * quantity },
      { said: /最?[贵便]/, called: '', unit: '元块', most: '最贵', least: '最便宜', isEach: true, of: ({ product }) => product.price }, { said: /[份件]/, called: '', unit: '份件', most: '最多', least: '最少', of: ({ quantity }) => quantity },
    ],
    parts: [byShop(({ product }) => shopName(asker, product.shopId))], more: rows => /送|运费/.test(question) ? deliveryOf(asker, rows) : '',
  })
}
