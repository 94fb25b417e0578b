/** What goods come to together, whether the money is enough, and how many one gets for it. */
import { couponDiscount } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { isWithin } from '../../../tools/hearing/hours'
import { read } from '../../../tools/hearing/said'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { askedIn } from '../find/answering'
import { goodsAt } from '../find/on-sale'
import { costOf, packsOf } from '../find/prices'
import { shopOf } from '../find/town'
import { type Bill, billIn } from '../hear/bill'
import { goodsNamed, type Wanted } from '../hear/goods'
import { questionsIn } from '../hear/reply'
import { moneyHeld } from '../own/money'
import { tellQuestions } from './asked'
import { tellCheaper } from './cheaper'
import { partsOf, yuan } from './price-words'
import { asks } from './suggestions'

export function tellSums(asker: Asker, question: string, named: Shop[], shown: Product[]): Answer | undefined {
  const bill = billIn(question)
  if (!bill) return undefined
  const before = bill.isMore ? shown.map(goods => ({ goods, count: 1, extras: [], at: -1 })) : []
  const { wanted: said, missing } = goodsNamed(goodsAt(asker, named), question)
  const wanted = [...said.length ? before.slice(0, 1) : before, ...said]
  if (!wanted.length) return named.length === 1 ? tellTable(bill, named[0]) : undefined
  const text = tellCheaper(asker, bill, wanted) ?? tellSum(asker, bill, wanted.length === 1 ? [forAll(asker, bill, wanted[0])] : wanted)
  const sellers = [...new Set(wanted.map(({ goods }) => shopOf(asker.town, goods.shopId)!))]
  // "八寸的多少钱，五点来得及不" asks more than the price.
  const besides = text && sellers.length === 1 ? tellQuestions(sellers[0], asker, questionsIn(plainly(question)).filter(one => !billIn(one)).map(askedIn)) : ''
  return text === undefined ? undefined : {
    text: [text, besides].filter(Boolean).join('\n') + (missing.length ? `“${missing.join('、')}”店里没标价，没算在内。` : ''),
    products: [...new Set(wanted.flatMap(({ goods }) => asker.town.products.find(({ id }) => id === goods.id) ?? []))], suggestions: [asks('有优惠吗'), asks('店在哪里')],
  }
}

/** "三个人吃热干面" wants three of them, but of no large pot. */
function forAll({ town }: Asker, { people }: Bill, wanted: Wanted): Wanted {
  const { goods, count } = wanted
  return people && count === 1 && goods.type === 4 && goods.price <= (shopOf(town, goods.shopId)?.averageSpend ?? 0) ? { ...wanted, count: people } : wanted
}

/** "六个人吃藕香人家大概多少": by what people spend there. */
function tellTable({ people, money }: Bill, shop: Shop): Answer | undefined {
  if (!people || !shop.averageSpend || shop.type !== 4) return undefined
  const sum = shop.averageSpend * people
  const isEnough = typeof money !== 'number' ? '' : sum > money ? '不太够，' : '够，'
  return { text: `${isEnough}${people}个人大约${yuan(sum)}：${shop.name}人均${yuan(shop.averageSpend)}。`, shops: [shop], suggestions: [asks('有优惠吗'), asks('有什么招牌')] }
}

function tellSum(asker: Asker, bill: Bill, wanted: Wanted[]): string | undefined {
  const { wants } = bill
  const [{ goods, count, spec, extras }] = wanted
  const money = typeof bill.money === 'string' ? moneyHeld(asker, bill.money === 'card' ? goods.shopId : undefined) : bill.money
  if (money !== undefined && wants.howMany && wanted.length === 1) return tellHowMany(asker, wanted[0], money, wants.howMany)
  const terms = wanted.flatMap(one => termsFor(one, bill))
  const sum = wanted.reduce((sum, one) => sum + costOf(one).sum, 0) + terms.reduce((sum, { more }) => sum + more, 0) as Fen
  const off = offFor(asker, bill, goods.shopId, sum)
  const pays = sum - off.fen
  const held = typeof bill.money === 'string' && money !== undefined ? `你${bill.money === 'card' ? '卡里' : '零钱里'}有${yuan(money)}。` : ''
  const told = `${held}一共${yuan(sum)}${off.words}：${[partsOf(asker, wanted), ...terms.map(({ line }) => line)].join('，')}。`
  if (money !== undefined && wants.enough) return `${pays > money ? `不够，还差${yuan(pays - money)}` : pays === money ? '刚好够' : `够，还剩${yuan(money - pays)}`}。${told}`
  // What a single thing costs is told with all else that is known of it.
  const isSingle = wanted.length === 1 && count === 1 && !spec && !extras.length && !terms.length && !off.words
  return wants.sum && !isSingle ? told : undefined
}

/** What a coupon takes off: the one that they describe, or the best that the shop gives now. */
function offFor({ offers }: Asker, { coupon, isOff }: Bill, shopId: number, sum: Fen): { fen: Fen; words: string } {
  if (coupon) return sum >= coupon.least ? { fen: coupon.off, words: `，用券减${yuan(coupon.off)}，付${yuan(sum - coupon.off)}` } : { fen: 0 as Fen, words: `，不到${yuan(coupon.least)}，券用不了` }
  const [best] = isOff ? offers.filter(({ business_id }) => business_id === shopId).map(offer => ({ offer, fen: inFen(couponDiscount(offer, inYuan(sum))) })).filter(({ fen }) => fen).sort((a, b) => b.fen - a.fen) : []
  return best ? { fen: best.fen, words: `，用${best.offer.title}减${yuan(best.fen)}，付${yuan(sum - best.fen)}` } : { fen: 0 as Fen, words: '' }
}

/** What is added or taken off under a condition that they name: "自带杯减3元", "夜里十点后加收30元", "无电梯每层加20元". */
function termsFor({ goods: { detail, tags, price }, count }: Wanted, { hours, floors, text }: Bill): { line: string; more: number }[] {
  const half = count > 1 ? tags.find(tag => /^第二.半价$/.test(tag)) : undefined
  const isSaid = (when: string) => wordsIn(when).some(word => word.length > 1 && Array.from(word).every(char => text.includes(char)))
  return [...half ? [{ line: half, more: -Math.floor(count / 2) * Math.floor(price / 2) }] : [], ...Array.from(detail.matchAll(/<li>([^<]*?)(减|加收?)(\d+)元[^<]*<\/li>/g)).flatMap(([line, when, way, amount]) => {
    const then = read(when).hours
    const isMeant = then ? hours && isWithin(hours.at, then) : isSaid(when)
    const times = when.includes('每层') ? floors ?? 0 : way === '减' ? -count : 1
    return isMeant ? [{ line: line.replace(/<.*?>/g, '') + (when.includes('每层') && floors ? `，算${floors}层` : ''), more: times * Number(amount) * 100 }] : []
  })]
}

function tellHowMany(asker: Asker, wanted: Wanted, money: Fen, asked: string): string {
  const [pack] = packsOf(wanted.goods).filter(({ price }) => price <= money).sort((a, b) => a.price / a.holds - b.price / b.holds)
  if (!pack) return `不够，${partsOf(asker, [wanted])}。`
  const packs = Math.floor(money / pack.price)
  const rest = money - packs * pack.price
  return `${packs * pack.holds}${pack.unit ?? asked}，一共${yuan(packs * pack.price)}${rest ? `，还剩${yuan(rest)}` : ''}：${partsOf(asker, [{ ...wanted, count: 1, unit: undefined }])}。`
}
