/** What wares come to together, whether the money is enough, and how many one gets for it. */
import { couponDiscount } from '../../../../src/shared/coupon'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan } from '../../../billing/money/amounts'
import type { Shop } from '../../../catalog/shops/tables'
import { isWithin } from '../../../tools/hearing/hours'
import { measuresIn, missed } from '../../../tools/hearing/measures'
import { read } from '../../../tools/hearing/said'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { isSubject } from '../find/meanings'
import { isSet, menuOf, priced, setFor } from '../find/menu'
import { forAll, pricedIn } from '../find/priced'
import { costOf, mostFor, packsOf } from '../find/prices'
import { shopOf } from '../find/town'
import type { Wanted, Ware } from '../find/wares'
import { type Bill, billIn, WITH_COUPON } from '../hear/bill'
import { inFigures } from '../hear/counts'
import { type Named, shopMeant } from '../hear/names'
import { isAsking, type Question, questionOf, questionsIn } from '../hear/question'
import { takenOff } from '../own/coupon-use'
import { couponsHeld } from '../own/held'
import { moneyHeld } from '../own/money'
import { isKnown } from '../own/shops'
import type { Answer } from '../reply'
import { tellAsked, tellQuestions, worded } from './asked'
import { tellCheaper } from './cheaper'
import { partsOf, yuan } from './price-words'
import { unwritten } from './shop-words'
import { asks } from './suggestions'

/** `names` are those of the shops, as they said them. */
export function tellSums(asker: Asker, question: string, names: Named[]): Answer | undefined {
  // No bill means that no price was asked, and the question is left to others.
  const bill = billIn(question)
  if (!bill) return undefined
  const named = names.map(({ shop }) => shop)
  const { wanted, missing } = pricedIn(asker, bill, question, names)
  // "老火锅四个人，三百块够不够" names no dish, but who eats where.
  const isTable = bill.people !== undefined && bill.wants.enough && wanted.every(({ ware }) => isSet(ware))
  // One named shop is the table's shop. With none named, a table question may still find one
  // through shopMeant; two names give none.
  const table = named.length === 1 ? named[0] : isTable && !named.length ? shopMeant(asker, question)?.shop : undefined
  // isTable also holds when wanted is empty, as every does for an empty list. Past this line there
  // is at least one ware, which tellSum relies on.
  if (!wanted.length || isTable) return table && tellTable(asker, bill, table)
  const text = tellCheaper(asker, bill, wanted) ?? tellSum(asker, bill, forAll(asker, bill, wanted))
  if (text === undefined) return undefined
  // The extra questions come after the price text because they are given it as well.
  const { first, last } = askedWithPrice(asker, bill, question, wanted, text)
  return {
    text: [...first, text, ...last].join('\n') + (missing.length ? `“${missing.join('、')}”店里没标价，没算在内。` : ''),
    products: [...new Set(wanted.flatMap(({ ware }) => ware.product ?? []))], suggestions: [asks('有优惠吗'), asks('店在哪里')],
  }
}

/** "收不收五十斤的狗，洗一次多少钱" asks more than the price: each is told in its order. */
function askedWithPrice(asker: Asker, bill: Bill, question: string, wanted: Wanted[], price: string): { first: string[]; last: string[] } {
  // Wares of one shop give one seller, and the answers below are only given when there is exactly
  // one.
  const sellers = [...new Set(wanted.flatMap(({ ware }) => shopOf(asker.town, ware.shopId) ?? []))]
  const isOneShop = /同一家|一家(?:店)?(?:都|全)/
  const one = isOneShop.test(question) ? [sellers.length === 1 ? `能，都可以找${sellers[0].name}。` : '不能，要找两家。'] : []
  // The part about one shop is already answered by `one`; it stays only if it asks a price too,
  // since the price part marks the place of the sum.
  const parts = questionsIn(plainly(question)).filter(part => !isOneShop.test(part) || billIn(part))
  // "洗澡多少钱，要洗多久": the second repeats the first, and asks no price.
  const isPrice = (part: string) => billIn(part.split(' ').findLast(isAsking) ?? part) !== undefined
  // "有没有果篮，多少钱" is answered by the price.
  const isOther = ({ text, topics }: Question) => !/有没有/.test(text) || topics.some(isSubject)
  const tell = (some: string[]) => sellers.length === 1 ? tellQuestions(sellers[0], asker, some.filter(part => !isPrice(part)).map(questionOf).filter(isOther), price) : []
  // In the example the price is part 1, so part 0 is told before it. If no part asks a price by
  // itself, findIndex gives -1 and the 0 puts nothing before the price.
  const at = Math.max(0, parts.findIndex(isPrice))
  const way = bill.isBrought && sellers.length === 1 ? tellAsked(sellers[0], asker, questionOf('能送货吗'), 'detail', question) : undefined
  const unknown = bill.isBrought && sellers.length === 1 ? [unwritten('送不送货', sellers[0])] : []
  // Goods to be brought need a word on delivery: the shop's own if it is sure, and otherwise that
  // it isn't written.
  return { first: [...one, ...tell(parts.slice(0, at))], last: [...tell(parts.slice(at + 1)), ...way?.isSure ? [worded(way)] : unknown] }
}

/** "六个人吃藕香人家大概多少": by what people spend there, or by a set for as many that costs less. */
function tellTable({ town }: Asker, { people, money, text }: Bill, shop: Shop): Answer | undefined {
  // Without an average spend there is nothing to reckon with.
  if (!shop.averageSpend || shop.type !== 4) return undefined
  const ofShop = (first: string): Answer => ({
    text: `${first}：${shop.name}人均${yuan(shop.averageSpend!)}。`, shops: [shop], suggestions: [asks('有优惠吗'), asks('有什么招牌')],
  })
  // Rounded down, as a part of a person can't eat: 300 yuan at 55 a head is enough for 5.
  if (typeof money === 'number' && /几个?人/.test(text)) return ofShop(`大约${Math.floor(money / shop.averageSpend)}个人`)
  if (!people) return undefined
  const sum = shop.averageSpend * people
  // Money given as a word instead of a number, such as 'card', gets no verdict here.
  const isEnough = typeof money !== 'number' ? '' : sum > money ? '不太够，' : '够，'
  // A set is looked for only when single dishes would cost more than they have.
  const set = typeof money === 'number' && sum > money ? setFor(menuOf(shop, { town }), people) : undefined
  // Without a set, or with one that is still too dear, the spend by the head is told. The cast
  // holds because a set exists only where money was a number.
  if (!set || set.price > (money as Fen)) return ofShop(`${isEnough}${people}个人大约${yuan(sum)}`)
  return {
    text: `够：${shop.name}的${priced(set)}。单点的话，${people}个人大约${yuan(sum)}。`,
    products: [set], suggestions: [asks('有优惠吗'), asks('几点关门')],
  }
}

/**
 * Returns undefined when a plain sum wouldn't answer them, and tellSums then gives no answer
 * either.
 */
function tellSum(asker: Asker, bill: Bill, wanted: Wanted[]): string | undefined {
  const { wants } = bill
  // The first ware stands for the whole list in the choice of card and coupon; count, spec and
  // extras matter only when it is alone.
  const [{ ware, count, spec, extras }] = wanted
  // A string says where the money lies: 'card' asks for the balance at this shop, another word for
  // what is held without a shop. The result may be undefined.
  const money = typeof bill.money === 'string' ? moneyHeld(asker, bill.money === 'card' ? ware.shopId : undefined) : bill.money
  if (money !== undefined && wants.howMany && wanted.length === 1) return tellHowMany(wanted[0], money, wants.howMany)
  // What holds for the whole shop is told once.
  const terms = wanted.flatMap(one => termsFor(one, bill)).filter(({ line }, at, all) => all.findIndex(other => other.line === line) === at)
  // Before any terms; this is the price that an order in the app would ask.
  const whole = wanted.reduce((sum, one) => sum + costOf(one).sum, 0)
  // more is negative for what is taken off, so one addition serves both ways. The coupon is worked
  // out on this sum and not on whole: 40 yuan less 3 is tested as 37 against the coupon's least.
  const sum = whole + terms.reduce((sum, { more }) => sum + more, 0) as Fen
  const off = offFor(asker, bill, ware.shopId, sum)
  // They asked for a coupon by name and none takes anything off, so that is said instead of a sum
  // that ignores it.
  if (WITH_COUPON.test(bill.text) && !off.fen) return `现在没有能用在它上面的券：${partsOf(wanted)}。`
  const pays = sum - off.fen
  const held = typeof bill.money === 'string' && money !== undefined ? `你${bill.money === 'card' ? '卡里' : '零钱里'}有${yuan(money)}。` : ''
  // What a shop takes off at the counter an order in the app doesn't know.
  const inApp = terms.some(({ more }) => more < 0) ? `在App里下单没有这个优惠，要${yuan(whole)}。` : ''
  const told = `${WITH_COUPON.test(bill.text) ? '能。' : ''}${held}一共${yuan(sum)}${off.words}：${[partsOf(wanted), ...terms.map(({ line }) => line)].join('，')}。${inApp}`
  // The verdict goes by what is left to pay after the coupon.
  if (money !== undefined && wants.enough) return `${enoughWords(pays, money)}。${told}`
  // What a single thing costs is told with all else that is known of it.
  const isSingle = wanted.length === 1 && count === 1 && !spec && !extras.length && !terms.length && !off.words
  // "葡萄几块钱一斤"
  const [, unit] = /[一每1](斤|两|个|枚|杯)/.exec(bill.text) ?? []
  // Only a single plain ware is broken down to the unit they ask by.
  const packs = isSingle && unit ? packsOf(ware).filter(pack => pack.unit === unit) : []
  // The length is tested because every holds for an empty list. A pack of five 斤 for 40 yuan is
  // told as 8 yuan each, with the pack's own price behind it.
  if (packs.length && packs.every(({ holds }) => holds > 1)) {
    const each = packs.map(pack => `${yuan(pack.price / pack.holds)}（${pack.name}${yuan(pack.price)}）`).join('，')
    return `每${unit}${each}：${ware.seller}的${ware.name}。`
  }
  // "二十五斤的狗" decides which of several it is.
  if (isSingle && missed(measuresIn(ware.description), measuresIn(bill.text)) === 'kept') return `${yuan(sum)}：${partsOf(wanted)}，${ware.description}。`
  // Several things are summed when a sum was asked. One thing is told here only if it is to be
  // brought or was called by its name; otherwise the question is passed on.
  return wants.sum && !isSingle ? told : isSingle && (bill.isBrought || isCalledInFull(ware, bill.text)) ? tellOne(ware, bill) : undefined
}

/** What only shares a word with what they say is one of several: "热干面多少钱". */
const isCalledInFull = ({ called, product }: Ware, text: string) => product !== undefined && inFigures(text).includes(called.split(' ')[0])

/** "三代同堂六人餐现在多少，原价多少" */
function tellOne({ seller, name, price, description, product }: Ware, { text }: Bill): string {
  // The old price is told only on asking, and only where the product has one.
  const before = product?.listPrice && /原价|打折|便宜了|优惠了/.test(text) ? `，原价${yuan(product.listPrice)}` : ''
  return `${seller}的${name}，${yuan(price)}${before}${description && `：${description}`}。`
}

/**
 * Both amounts are in fen and are worded by yuan only for the text.
 */
function enoughWords(pays: number, money: number): string {
  if (pays > money) return `不够，还差${yuan(pays - money)}`
  return pays === money ? '刚好够' : `够，还剩${yuan(money - pays)}`
}

/** What a coupon takes off: the one that they describe, or the best that the shop gives now. */
function offFor(asker: Asker, { coupon, isOff }: Bill, shopId: number | undefined, sum: Fen): { fen: Fen; words: string } {
  const off = (fen: Fen, title: string) => ({ fen, words: `，用${title}减${yuan(fen)}，付${yuan(sum - fen)}` })
  const none = (words = '') => ({ fen: 0 as Fen, words })
  // A coupon they describe comes before any the app knows of. Its least sum is inclusive: exactly
  // that much is enough.
  if (coupon) return sum >= coupon.least ? off(coupon.off, '券') : none(`，不到${yuan(coupon.least)}，券用不了`)
  // Unless they speak of money off, no coupon is brought up.
  if (!isOff) return none()
  const held = isKnown(asker) ? couponsHeld(asker).filter(coupon => coupon.shopId === shopId) : []
  const open = asker.offers.filter(({ business_id }) => business_id === shopId)
  // couponDiscount reckons in yuan, so the sum is converted on the way in and the result on the
  // way out. Coupons that take nothing off are dropped, and of two that take off the same the one
  // they hold wins, since it comes first and the sort is stable.
  const [best] = [
    ...held.map(coupon => ({ title: `你的${coupon.title}`, fen: takenOff(coupon, sum) })),
    ...open.map(offer => ({ title: offer.title, fen: inFen(couponDiscount(offer, inYuan(sum))) })),
  ].filter(({ fen }) => fen).sort((a, b) => b.fen - a.fen)
  return best ? off(best.fen, best.title) : none()
}

/** What is added or taken off under a condition that they name: "自带杯减3元", "夜里十点后加收30元", "无电梯每层加20元". */
function termsFor({ ware: { detail, tags, price }, count }: Wanted, { hours, floors, text }: Bill): { line: string; more: number }[] {
  // The dot stands for whatever word the thing is counted by. With a count of one there is no
  // second to halve.
  const half = count > 1 ? tags.find(tag => /^第二.半价$/.test(tag)) : undefined
  // "用自己的杯子" becomes "自带杯子", the wording in which shops put this condition.
  const said = text.replace(/用?自己的/g, '自带')
  // One word of two or more characters is enough, and its characters may stand apart in what they
  // said.
  const isSaid = (when: string) => wordsIn(when).some(word => word.length > 1 && Array.from(word).every(char => said.includes(char)))
  // Each full pair halves one: three at 12.50 take off 1 × 625 fen.
  const halved = half ? [{ line: half, more: -Math.floor(count / 2) * Math.floor(price / 2) }] : []
  // Terms are read from the list items of the detail: the condition, whether it adds or takes off,
  // and whole yuan.
  const terms = Array.from(detail.matchAll(/<li>([^<]*?)(减|加收?)(\d+)元[^<]*<\/li>/g))
  return [...halved, ...terms.flatMap(([line, when, way, amount]) => {
    const then = read(when).hours
    // A condition with hours goes by the time they gave and fails without one; the others go by
    // their words.
    const isMeant = then ? hours && isWithin(hours.at, then) : isSaid(when)
    // 每层 multiplies by the floors, money off by the number of things, and a surcharge counts once.
    // Two cups with 自带杯减3元 give -2 × 3 × 100 = -600 fen; five floors at 20 yuan give 10000.
    const times = when.includes('每层') ? floors ?? 0 : way === '减' ? -count : 1
    return isMeant ? [{ line: line.replace(/<.*?>/g, '') + (when.includes('每层') && floors ? `，算${floors}层` : ''), more: times * Number(amount) * 100 }] : []
  })]
}

function tellHowMany(wanted: Wanted, money: Fen, asked: string): string {
  // Zero means that the money doesn't reach for even one, so the price is told instead.
  const count = mostFor(wanted.ware, money)
  if (!count) return `不够，${partsOf([wanted])}。`
  const all = { ...wanted, count, unit: packsOf(wanted.ware)[0].unit ?? asked }
  // The cost is worked out anew for the full count, and the change is reckoned from that.
  const { sum } = costOf(all)
  return `${count}${all.unit}，一共${yuan(sum)}${money > sum ? `，还剩${yuan(money - sum)}` : ''}：${partsOf([all])}。`
}
