/** What wares come to together, whether the money is enough, and which costs less. */
import { couponDiscount } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan, yuanWords } from '../../../billing/money/amounts'
import { described } from '../../../catalog/products/in-words'
import { measuresIn, missed } from '../../../tools/hearing/measures'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Asker } from '../asker'
import { lineThatAnswers } from '../find/line-that-answers'
import { linesFor } from '../find/lines'
import { pricedIn } from '../find/priced'
import { costOf, eachOf } from '../find/prices'
import { shopOf } from '../find/town'
import type { Wanted, Ware } from '../find/wares'
import { type Bill, billIn } from '../hear/bill'
import { inFigures } from '../hear/counts'
import { type Named } from '../hear/names'
import { questionOf } from '../hear/question'
import { takenOff } from '../own/coupon-use'
import { couponsHeld, moneyOnCard } from '../own/held'
import { isKnown } from '../own/shops'
import type { Answer } from '../reply'
import { unwritten } from './shop-words'
import { askButton } from './suggestions'

const yuan = (fen: number) => `${yuanWords(Math.round(fen) as Fen)}元`

/** Each with its price, and its seller where there are several. */
function partsOf(wanted: Wanted[]): string {
  const [{ ware: { seller } }] = wanted
  const isOne = wanted.every(({ ware }) => ware.seller === seller)
  const parts = wanted.map(one => {
    const { sum, of } = costOf(one)
    return `${one.ware.name}${of && `（${of}）`}${yuan(sum)}${isOne ? '' : `（${one.ware.seller}）`}`
  })
  return `${isOne ? `${seller}的` : ''}${parts.join('，')}`
}

/** `names` are those of the shops, as they said them. */
export function tellSums(asker: Asker, question: string, names: Named[]): Answer | undefined {
  const bill = billIn(question)
  return bill && tellBill(asker, bill, pricedIn(asker, question, names))
}

export function tellBill(asker: Asker, bill: Bill | undefined, { wanted, missing }: ReturnType<typeof pricedIn>): Answer | undefined {
  const text = bill && wanted.length ? tellCheaper(bill, wanted) ?? tellSum(asker, bill, wanted) : undefined
  return text === undefined ? undefined : {
    text: text + (missing.length ? `“${missing.join('、')}”店里没标价，没算在内。` : '') + (bill!.isBrought ? broughtWords(asker, wanted[0]) : ''),
    priced: text.includes('一共') ? wanted : undefined,
    products: [...new Set(wanted.flatMap(({ ware }) => ware.product ?? []))], suggestions: [askButton('有优惠吗'), askButton('店在哪里')],
  }
}

/** What it costs to have it brought stands with the shop, if anywhere. */
function broughtWords(asker: Asker, { ware: { shopId } }: Wanted): string {
  const shop = shopOf(asker.town, shopId)
  const line = shop && lineThatAnswers(linesFor(shop, asker), questionOf('能送到家吗'))
  return line ? `店里写着“${line.text}”。` : shop ? unwritten('送到家要多少，', shop) : ''
}

/** Where they live. */
export const FLOOR = new RegExp(`(${NUMBER})[楼层]`)
const JOINED = /[加和跟与及、，,再还各都]|两样|[一总]共|一起|合计|\d.*\d/

function tellSum(asker: Asker, bill: Bill, wanted: Wanted[]): string | undefined {
  const { wants, text, isBrought } = bill
  const onCard = bill.isOnCard ? moneyOnCard(asker, wanted[0].ware.shopId) : undefined
  const money = onCard ?? bill.money
  const [{ ware, count, spec, extras }] = wanted
  const added = addedFor(wanted, bill.text)
  const sum = wanted.reduce((sum, one) => sum + costOf(one).sum, added?.fen ?? 0) as Fen
  const off = offFor(asker, bill, ware.shopId, sum)
  const terms = termsOf(wanted.filter(() => !added))
  const told = `一共${yuan(sum)}${off.words}：${partsOf(wanted)}${added ? `，${added.words}` : ''}。${terms}`
  if (bill.isOnCard && onCard === undefined && wants.enough) return `你在${ware.seller}没有能用的储值卡。${told}`
  if (money !== undefined && (wants.enough || wants.many)) return `${onCard === undefined ? '' : `卡里有${yuan(onCard)}，`}${enoughWords(sum - off.fen, money, wants.many)}。${told}`
  if (wants.many) return undefined
  // "白天的月嫂多少钱一天" may be either, and wants no sum of both.
  if (wanted.length > 1 && !bill.isList && !JOINED.test(text)) return `${partsOf(wanted)}。${terms}`
  if (wanted.length > 1 || count > 1 || spec || extras.length || off.words || added) return wants.sum ? told : undefined
  // What only shares a word with what they say is one of several, unless they say more of it: "热干面多少钱", "二十五斤的狗".
  const isMeant = ware.product && inFigures(text).includes(ware.called.split(' ')[0]) || missed(measuresIn(ware.description), measuresIn(text)) === 'kept'
  return isMeant || isBrought || terms && wants.sum ? tellOne(wanted[0]) + terms : undefined
}

/** "无电梯每层加20元", for whoever lives on the fifth floor. */
function addedFor([{ ware }]: Wanted[], text: string): { fen: Fen; words: string } | undefined {
  const [[, each] = [], [, floor] = []] = [/无电梯每层加(\d+)元/.exec(ware.detail) ?? undefined, FLOOR.exec(text) ?? undefined]
  if (!each || !floor || /(?<!没)有电梯/.test(text)) return undefined
  const fen = inFen(Number(each) * numberOf(floor))
  return { fen, words: `没有电梯，${numberOf(floor)}层加${yuan(fen)}` }
}

/** What the shop adds or takes off under a condition: "自带杯减3元", "夜里十点后加收30元". */
export function termsOf(wanted: { ware: Pick<Ware, 'detail' | 'tags'>; count: number }[]): string {
  const terms = new Set(wanted.flatMap(({ ware: { detail, tags }, count }) =>
    [...count > 1 ? tags.filter(tag => /^第二.半价$/.test(tag)) : [], ...Array.from(detail.matchAll(/<li>([^<]*(?:减|加收?)\d+元[^<]*)<\/li>/g), ([, term]) => term)]))
  return terms.size ? `店里写着“${[...terms].join('，')}”，没算在内。` : ''
}

const tellOne = ({ ware: { seller, name, price, description, product, isCard } }: Wanted): string =>
  `${seller}的${product && !isCard ? described(product) : `${name}${yuan(price)}${description && `：${description.replace(/。$/, '')}`}`}。`

function enoughWords(pays: number, money: number, many?: string): string {
  if (many && pays <= money) return `够${Math.floor(money / pays)}${many}，还剩${yuan(money % pays)}`
  if (pays > money) return `不够，还差${yuan(pays - money)}`
  return pays === money ? '刚好够' : `够，还剩${yuan(money - pays)}`
}

/** What a coupon takes off: the one that they describe, or the best that they have or could claim. */
function offFor(asker: Asker, { coupon, isOff }: Bill, shopId: number | undefined, sum: Fen): { fen: Fen; words: string } {
  if (coupon && sum < coupon.least) return { fen: 0 as Fen, words: `，不到${yuan(coupon.least)}，这张券用不上，付${yuan(sum)}` }
  const described = coupon ? [{ title: '券', fen: coupon.off }] : []
  const [best] = !isOff ? described : [
    ...(isKnown(asker) ? couponsHeld(asker) : []).filter(coupon => coupon.shopId === shopId).map(coupon => ({ title: `你的${coupon.title}`, fen: takenOff(coupon, sum) })),
    ...asker.offers.filter(({ business_id }) => business_id === shopId).map(offer => ({ title: offer.title, fen: inFen(couponDiscount(offer, inYuan(sum))) })),
  ].filter(({ fen }) => fen).sort((a, b) => b.fen - a.fen)
  return best ? { fen: best.fen, words: `，用${best.title}减${yuan(best.fen)}，付${yuan(sum - best.fen)}` } : { fen: 0 as Fen, words: '' }
}

function tellCheaper({ wants: { comparison }, text }: Bill, wanted: Wanted[]): string | undefined {
  if (!comparison || wanted.length < 2) return undefined
  // How often one goes decides whether a card is worth it.
  if (wanted.some(({ ware }) => ware.isCard)) return wanted.map(tellOne).join('')
  const called = ({ ware, spec }: Wanted) => wanted[0].ware === wanted[1].ware && spec ? spec.name : ware.name
  const each = wanted.map(one => ({ one, ...eachOf(one) })).sort((a, b) => a.sum - b.sum)
  // The larger pack costs more, and yet less by the pound.
  if (/划算/.test(text) && each.every(({ unit }) => unit && unit === each[0].unit)) return `${called(each[0].one)}划算：${each.map(({ one, sum, unit }) => `${called(one)}${yuan(costOf(one).sum)}，一${unit}${yuan(sum)}`).join('；')}。`
  const [first, next] = wanted.toSorted((a, b) => costOf(a).sum - costOf(b).sum)
  const less = costOf(next).sum - costOf(first).sum
  return `${less ? `${called(first)}便宜，少${yuan(less)}` : '一样贵'}：${partsOf(wanted)}。`
}
