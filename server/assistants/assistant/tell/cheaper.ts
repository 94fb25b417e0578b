/** Which of several things costs less, and whether a card pays. */
import { distanceBetween } from '../../../../src/shared/format'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Asker } from '../asker'
import { holds, isSet, menuOf } from '../find/menu'
import { costOf, packsOf } from '../find/prices'
import { shopOf } from '../find/town'
import { type Wanted, type Ware, wareOf, waresAt } from '../find/wares'
import type { Bill } from '../hear/bill'
import { partsOf, yuan } from './price-words'
import { distanceWords } from './shop-words'

/** "豆皮和面窝哪个卖得好" */
const others: [asked: RegExp, called: string, by: (ware: Ware) => number][] = [
  [/卖得[好多]|受欢迎|[点买]的人多/, '卖得好一些', ({ sales }) => -sales], [/快|省时间|时间短/, '快一些', ({ product }) => product?.duration ?? 0], [/时间?[更最]?长|久/, '时间长一些', ({ product }) => -(product?.duration ?? 0)],
]

export function tellCheaper(asker: Asker, bill: Bill, wanted: Wanted[]): string | undefined {
  const [, how, by] = bill.wants.comparison && wanted.length > 1 ? others.find(([asked]) => asked.test(bill.text)) ?? [] : []
  if (by) return `${wanted.toSorted((a, b) => by(a.ware) - by(b.ware))[0].ware.name}${how}：${partsOf(wanted)}。`
  if (!bill.wants.comparison) return undefined
  if (wanted.some(({ ware }) => isCard(ware))) return tellCards(asker, bill, wanted.map(({ ware }) => ware))
  const apart = wanted.length === 1 ? apartFrom(asker, bill, wanted[0]) : undefined
  if (apart) return tellCheaper(asker, bill, [...wanted, apart])
  if (wanted.length < 2) return undefined
  const [first, next] = wanted.toSorted((a, b) => costOf(a).sum - costOf(b).sum)
  const less = costOf(next).sum - costOf(first).sum
  const bySeller = wanted.every(({ ware: { seller } }) => bill.text.includes(seller.slice(0, 2))) && first.ware.seller !== next.ware.seller
  const called = ({ ware, spec }: Wanted) => bySeller ? ware.seller : first.ware === next.ware && spec ? spec.name : ware.name
  const held = wanted.map(heldIn)
  if (bill.wants.comparison === 'cheap' && first.ware === next.ware && new Set(held).size > 1 && !held.includes(0)) return perPiece(wanted, called)
  const which = !less ? '一样贵' : bill.wants.comparison === 'dear' ? `${called(next)}贵，多${yuan(less)}` : `${called(first)}便宜，少${yuan(less)}`
  return `${which}：${partsOf(wanted)}。${bill.wants.near ? nearest(asker, wanted) : ''}`
}

/** "双人套餐比两个人单独泡便宜吗": as many of the bestseller. */
function apartFrom(asker: Asker, { text }: Bill, { ware }: Wanted): Wanted | undefined {
  const shop = isSet(ware) && /单独|各[自买]|一个一个|分开/.test(text) ? shopOf(asker.town, ware.shopId) : undefined
  const [single] = shop ? menuOf(shop, asker).filter(product => !isSet(product)) : []
  return single && { ware: wareOf(single, shop!), count: holds(ware), extras: [], at: 0 }
}

/** How much is in the packs that they name: ten pounds in two of five. */
const heldIn = ({ spec, count }: Wanted): number => spec ? (packsOf({ name: spec.name, price: spec.price, specs: [spec] })[0].holds ?? 0) * count : 0

/** "五斤比三斤划算好多": by what one pound costs. */
function perPiece(wanted: Wanted[], called: (wanted: Wanted) => string): string {
  const ways = wanted.map(one => ({ one, each: costOf(one).sum / heldIn(one) })).sort((a, b) => a.each - b.each)
  const unit = packsOf(wanted[0].ware)[0].unit ?? '份'
  const less = Math.round(ways[1].each - ways[0].each)
  const which = `${called(ways[0].one)}划算${less ? `，每${unit}便宜${yuan(less)}` : ''}`
  return `${which}：每${unit}${ways.map(({ one, each }) => `${yuan(Math.round(each))}（${called(one)}）`).join('，')}。${partsOf(wanted)}。`
}

function nearest(asker: Asker, wanted: Wanted[]): string {
  const { town, place } = asker
  const shops = [...new Set(wanted.map(({ ware }) => shopOf(town, ware.shopId)!))].sort((a, b) => place ? distanceBetween(place, a) - distanceBetween(place, b) : 0)
  return place && shops.length > 1 ? `${shops[0].name}近一些：${shops.map(shop => `${shop.name}${distanceWords(shop, asker)}`).join('，')}。` : ''
}

const USES = new RegExp(`(${NUMBER})[次节杯]`)
/** "十次卡" is also sold as a product. */
const usesOf = ({ name, card }: Ware) => card ? card.uses : /卡|[（(]/.test(name) && USES.test(name) ? numberOf(USES.exec(name)![1]) : undefined
const isCard = (ware: Ware) => ware.card !== undefined || usesOf(ware) !== undefined

const MONTH = 30

/** What one time costs beside the cards: what they name, what the card is for, or what the shop calls so. */
function singleFor(asker: Asker, wares: Ware[], [card]: Ware[]): Ware | undefined {
  const singles = waresAt(asker, asker.town.shops.filter(({ id }) => id === card.shopId)).filter(ware => !isCard(ware))
  return (card.card && singles.find(({ product }) => product === card.product)) ?? wares.find(one => !isCard(one)) ?? singles.find(({ name }) => name.includes('单次'))
}

/** "十次卡划算还是单次": by what one time costs, or by how often they go. */
function tellCards(asker: Asker, { often }: Bill, wares: Ware[]): string {
  const cards = wares.filter(isCard)
  const single = singleFor(asker, wares, cards)
  const months = Math.max(1, ...cards.map(({ card }) => (card?.days ?? 0) / MONTH))
  const times = often && Math.round(often * months)
  const ways = [...cards, ...single ? [single] : []].map(one => {
    const uses = usesOf(one) ?? (one.card ? Infinity : 1)
    return { name: one.name, price: one.price, uses, each: one.price / (uses === Infinity ? times ?? 1 : uses), sum: Math.max(1, Math.ceil((times ?? 1) / uses)) * one.price }
  }).sort((a, b) => times ? a.sum - b.sum : a.each - b.each)
  const [best, next] = ways
  const unlimited = times ? undefined : ways.find(({ uses }) => uses === Infinity)
  if (unlimited && single) return `${Math.ceil(unlimited.price / single.price)}次以上就划算：${unlimited.name}${yuan(unlimited.price)}，不限次，${single.name}${yuan(single.price)}。`
  if (times) return `${best.name}划算：${months > 1 ? `${months}个月` : '一个月'}大约${times}次，${ways.map(({ name, sum }) => `${name}${yuan(sum)}`).join('，')}。`
  const prices = ways.map(({ name, price }) => `${name}${yuan(price)}`).join('，')
  if (!next) return `${prices}。`
  const saved = best.uses > 1 ? `，用完能省${yuan(Math.round(next.each * best.uses - best.price))}` : ''
  return `${best.name}划算，合每次${yuan(Math.round(best.each))}，便宜${yuan(Math.round(next.each - best.each))}${saved}：${prices}。`
}
