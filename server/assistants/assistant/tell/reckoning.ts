/** What wares come to together, whether the money is enough, how many one gets for it, and which costs less. */
import { couponDiscount } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan } from '../../../billing/money/amounts'
import type { Shop } from '../../../catalog/shops/tables'
import { measuresIn, missed } from '../../../tools/hearing/measures'
import type { Asker } from '../asker'
import { isSet, menuOf, priced, setFor } from '../find/menu'
import { forAll, pricedIn } from '../find/priced'
import { costOf, mostFor, packsOf } from '../find/prices'
import { type Wanted, waresAt } from '../find/wares'
import { type Bill, billIn, WITH_COUPON } from '../hear/bill'
import { inFigures } from '../hear/counts'
import { type Named, shopMeant } from '../hear/names'
import { takenOff } from '../own/coupon-use'
import { couponsHeld, moneyHeld } from '../own/held'
import { isKnown } from '../own/shops'
import type { Answer } from '../reply'
import { asks } from './suggestions'

const yuan = (fen: number) => `${inYuan(Math.round(fen) as Fen)}元`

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
  if (!bill) return undefined
  const { wanted, missing } = pricedIn(asker, question, names)
  // "老火锅四个人，三百块够不够" names no dish, but who eats where.
  const isTable = bill.people !== undefined && bill.wants.enough && wanted.every(({ ware }) => isSet(ware))
  if (!wanted.length || isTable) {
    const shop = names.length ? names[0].shop : isTable ? shopMeant(asker, question)?.shop : undefined
    return shop && names.length < 2 ? tellTable(asker, bill, shop) : undefined
  }
  const text = tellCheaper(asker, bill, wanted) ?? tellSum(asker, bill, forAll(asker, bill, wanted))
  return text === undefined ? undefined : {
    text: text + (missing.length ? `“${missing.join('、')}”店里没标价，没算在内。` : ''),
    products: [...new Set(wanted.flatMap(({ ware }) => ware.product ?? []))], suggestions: [asks('有优惠吗'), asks('店在哪里')],
  }
}

/** "六个人吃藕香人家大概多少": by what people spend there, with a set for as many. */
function tellTable({ town }: Asker, { people, money }: Bill, shop: Shop): Answer | undefined {
  if (!people || !shop.averageSpend || shop.type !== 4) return undefined
  const sum = shop.averageSpend * people
  const set = setFor(menuOf(shop, { town }), people)
  const isEnough = typeof money !== 'number' ? '' : sum <= money ? '够，' : set && set.price <= money ? '点套餐够，单点' : '不太够，'
  return {
    text: `${isEnough}${people}个人大约${yuan(sum)}：${shop.name}人均${yuan(shop.averageSpend)}${set ? `，也有${priced(set)}` : ''}。`,
    shops: [shop], suggestions: [asks('有优惠吗'), asks('有什么招牌')],
  }
}

function tellSum(asker: Asker, bill: Bill, wanted: Wanted[]): string | undefined {
  const { wants, text, isBrought, hours, floors } = bill
  const [{ ware, count, spec, extras }] = wanted
  // "够按几次肩颈" asks of what they have there.
  const isHeld = bill.money === 'card' || bill.money === undefined && wants.enough && wants.howMany
  const money = isHeld ? moneyHeld(asker, ware.shopId) : bill.money === 'wallet' ? moneyHeld(asker) : bill.money as Fen | undefined
  if (money !== undefined && wants.howMany && wanted.length === 1) return tellHowMany(wanted[0], money, wants.howMany)
  const sum = wanted.reduce((sum, one) => sum + costOf(one).sum, 0) as Fen
  const off = offFor(asker, bill, ware.shopId, sum)
  if (WITH_COUPON.test(text) && !off.fen) return `现在没有能用在它上面的券：${partsOf(wanted)}。`
  const told = `一共${yuan(sum)}${off.words}：${partsOf(wanted)}。${termsOf(wanted)}`
  if (money !== undefined && wants.enough) return `${enoughWords(sum - off.fen, money)}。${told}`
  if (wanted.length > 1 || count > 1 || spec || extras.length || off.words) return wants.sum ? told : undefined
  // What only shares a word with what they say is one of several, unless they say more of it: "热干面多少钱", "二十五斤的狗".
  const isMeant = ware.product && inFigures(text).includes(ware.called.split(' ')[0]) || missed(measuresIn(ware.description), measuresIn(text)) === 'kept'
  const terms = termsOf(wanted)
  return isMeant || isBrought || terms && (hours ?? floors) ? tellOne(wanted[0]) + terms : undefined
}

function tellOne({ ware: { seller, name, price, description, product } }: Wanted): string {
  return `${seller}的${name}，${yuan(price)}${product?.listPrice ? `，原价${yuan(product.listPrice)}` : ''}${description && `：${description}`}。`
}

function enoughWords(pays: number, money: number): string {
  if (pays > money) return `不够，还差${yuan(pays - money)}`
  return pays === money ? '刚好够' : `够，还剩${yuan(money - pays)}`
}

/** What a coupon takes off: the one that they describe, or the best that they have or could claim. */
function offFor(asker: Asker, { coupon, isOff }: Bill, shopId: number | undefined, sum: Fen): { fen: Fen; words: string } {
  const described = coupon && sum >= coupon.least ? [{ title: '券', fen: coupon.off }] : []
  const [best] = !isOff ? described : [
    ...(isKnown(asker) ? couponsHeld(asker) : []).filter(coupon => coupon.shopId === shopId).map(coupon => ({ title: `你的${coupon.title}`, fen: takenOff(coupon, sum) })),
    ...asker.offers.filter(({ business_id }) => business_id === shopId).map(offer => ({ title: offer.title, fen: inFen(couponDiscount(offer, inYuan(sum))) })),
  ].filter(({ fen }) => fen).sort((a, b) => b.fen - a.fen)
  return best ? { fen: best.fen, words: `，用${best.title}减${yuan(best.fen)}，付${yuan(sum - best.fen)}` } : { fen: 0 as Fen, words: '' }
}

/** What the shop adds or takes off under a condition: "自带杯减3元", "夜里十点后加收30元". */
function termsOf(wanted: Wanted[]): string {
  const terms = new Set(wanted.flatMap(({ ware: { detail, tags }, count }) => [
    ...count > 1 ? tags.filter(tag => /^第二.半价$/.test(tag)) : [],
    ...Array.from(detail.matchAll(/<li>([^<]*(?:减|加收?)\d+元[^<]*)<\/li>/g), ([, term]) => term),
  ]))
  return terms.size ? `店里写着“${[...terms].join('，')}”，没算在内。` : ''
}

function tellHowMany(wanted: Wanted, money: Fen, asked: string): string {
  const count = mostFor(wanted.ware, money)
  if (!count) return `不够，${partsOf([wanted])}。`
  const all = { ...wanted, count, unit: packsOf(wanted.ware)[0].unit ?? asked }
  const { sum } = costOf(all)
  return `${count}${all.unit}，一共${yuan(sum)}${money > sum ? `，还剩${yuan(money - sum)}` : ''}：${partsOf([all])}。`
}

/** "十次卡划算还是单次": each with what one time costs. */
function tellCards(asker: Asker, wanted: Wanted[]): string {
  const wares = wanted.map(({ ware }) => ware)
  const single = waresAt(asker).find(({ card, product }) => !card && product === wares.find(({ card }) => card)?.product)
  const ways = [...new Set([...wares, ...single ? [single] : []])].map(({ name, price, card }) => {
    const each = card?.uses ? `，合每次${yuan(price / card.uses)}` : card ? '，不限次' : ''
    return `${name}${yuan(price)}${each}`
  })
  return `${ways.join('；')}。`
}

function tellCheaper(asker: Asker, { wants: { comparison } }: Bill, wanted: Wanted[]): string | undefined {
  if (!comparison) return undefined
  if (wanted.some(({ ware }) => ware.card)) return tellCards(asker, wanted)
  if (wanted.length < 2) return undefined
  const [first, next] = wanted.toSorted((a, b) => costOf(a).sum - costOf(b).sum)
  const called = ({ ware, spec }: Wanted) => first.ware === next.ware && spec ? spec.name : ware.name
  const less = costOf(next).sum - costOf(first).sum
  const which = comparison === 'dear' ? `${called(next)}贵，多${yuan(less)}` : `${called(first)}便宜，少${yuan(less)}`
  return `${less ? which : '一样贵'}：${partsOf(wanted)}。`
}
