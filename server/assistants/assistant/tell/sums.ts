/** What goods come to together, whether the money is enough, how many one gets for it, and which costs less. */
import { distanceBetween } from '../../../../src/shared/format'
import type { Fen } from '../../../../src/types/numbers'
import { inFen, inYuan } from '../../../billing/money/amounts'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { isOffered } from '../../../loyalty/cards/trades'
import { peopleIn } from '../../../tools/hearing/conditions'
import { isWithin } from '../../../tools/hearing/hours'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { read } from '../../../tools/hearing/said'
import { usually } from '../../../tools/hearing/words'
import type { Answer } from '../answer'
import { type Asker, districtOf } from '../asker'
import { costOf, packsOf } from '../find/prices'
import { shopOf } from '../find/town'
import { type Goods, goodsNamed, UNIT, type Wanted } from '../hear/goods'
import { likeness } from '../hear/wording'
import { moneyHeld } from '../own/money'
import { distanceWords } from './shop-words'
import { asks } from './suggestions'

const COMPARES = /哪[个样种家]?(?:更|要|些)?(?:便宜|贵|划算|省)|还是.*(?:便宜|划算|省)|(?:便宜|划算|省钱?).*还是|比.*(?:便宜|省|贵|划算)|贵还是|划不划算|划算[吗么不]|[差省](?:多少|几块)/
const ENOUGH = /够|拿得下|买得[起到]/
const HOW_MANY = new RegExp(`(?:几|多少)(${UNIT})`)
const LEFT = /还?[能会]?剩|找(?:回|零|多少|几)/
const SUM = /一共|总共|加起来|两样|都要|合计|多少钱|几块钱|[付要花](?:多少|几块)|什么价|怎么买/
/** Goes on with what was shown. */
const FURTHER = /^那|^再|^还|再[带加来买拿]|两样|都要/
/** Asks of what they paid, not of prices. */
const PAID = /昨天|前天|上[次回]|刚才|那[次回笔]|[付花买扣]了|怎么只/
const MONEY = new RegExp(`(?<!满${NUMBER}?)(${NUMBER})(?:多)?(?:[块元]|够)`)
const COUPON = new RegExp(`满(${NUMBER})[块元]?减(${NUMBER})`)

export function tellSums(asker: Asker, question: string, named: Shop[], shown: Product[]): Answer | undefined {
  const text = usually(question)
  if (PAID.test(text) || ![COMPARES, ENOUGH, HOW_MANY, LEFT, SUM].some(asked => asked.test(text))) return undefined
  const before = FURTHER.test(text) ? shown.map(goods => ({ goods, count: 1, extras: [], at: -1 })) : []
  const { wanted: said, missing } = goodsNamed(goodsAt(asker, named), question)
  const wanted = [...said.length ? before.slice(0, 1) : before, ...said]
  if (!wanted.length) return named.length === 1 ? tellTable(text, named[0]) : undefined
  const told = answerOf(asker, text, wanted.map(one => forAll(asker, one, wanted, text)))
  return told === undefined ? undefined : { text: told + (missing.length ? `“${missing.join('、')}”店里没标价，没算在内。` : ''), products: [...new Set(wanted.flatMap(({ goods }) => asker.town.products.find(({ id }) => id === goods.id) ?? []))], suggestions: [asks('有优惠吗'), asks('店在哪里')] }
}

/** "三个人吃热干面" wants three of them, but of no large pot. */
function forAll({ town }: Asker, wanted: Wanted, [, other]: Wanted[], text: string): Wanted {
  const people = other || wanted.count > 1 ? undefined : peopleIn(text)
  return people && wanted.goods.type === 4 && wanted.goods.price <= (shopOf(town, wanted.goods.shopId)?.averageSpend ?? 0) ? { ...wanted, count: people } : wanted
}

/** "六个人吃藕香人家大概多少": by what people spend there. */
function tellTable(text: string, shop: Shop): Answer | undefined {
  const people = peopleIn(text)
  if (!people || !shop.averageSpend || shop.type !== 4) return undefined
  const sum = shop.averageSpend * people
  const said = MONEY.exec(text)?.[1]
  const rest = said ? inFen(numberOf(said)) - sum : 0
  return { text: `${!said ? '' : rest < 0 ? '不太够，' : '够，'}${people}个人大约${yuan(sum)}：${shop.name}人均${inYuan(shop.averageSpend)}元。`, shops: [shop], suggestions: [asks('有优惠吗'), asks('有什么招牌')] }
}

/** What the named shops sell, or else those of the district; cards too. */
export function goodsAt({ store, town, district }: Asker, named: Shop[]): Goods[] {
  const near = new Map((named.length ? named : town.shops.filter(shop => shop.open && districtOf(shop) === district)).map(({ id, name, tags }) => [id, `${name},${tags}`]))
  const goods = town.products.flatMap((product): Goods[] => near.has(product.shopId) ? [{ ...product, sells: near.get(product.shopId) }] : [])
  const cards = store.all(cardTemplates, { listed: true }).filter(card => isOffered(store, card)).flatMap(({ name, price, uses, period, productId }): Goods[] => {
    const product = goods.find(({ id }) => id === productId)
    return product ? [{ ...product, name, price, specs: [], addons: [], card: { uses: uses ?? undefined, days: period && DAYS[period.unit] * period.count } }] : []
  })
  return [...goods, ...cards]
}
const DAYS = { day: 1, week: 7, month: 30, year: 365 }

function answerOf(asker: Asker, text: string, wanted: Wanted[]): string | undefined {
  const card = wanted.find(({ goods }) => goods.card ?? usesOf(goods))
  if (COMPARES.test(text) && (card || wanted.length > 1)) return card ? tellCards(asker, text, wanted) : tellCheaper(asker, text, wanted)
  const money = moneyIn(asker, text, wanted)
  const terms = wanted.flatMap(one => termsFor(one, text))
  const isPlain = wanted.length === 1 && wanted[0].count === 1 && !wanted[0].spec && !wanted[0].extras.length && !terms.length
  if (money !== undefined && HOW_MANY.test(text) && wanted.length === 1) return tellHowMany(asker, wanted[0], money, HOW_MANY.exec(text)![1])
  const sum = wanted.reduce((sum, one) => sum + costOf(one).sum, 0) + terms.reduce((sum, { more }) => sum + more, 0)
  const [, least, off] = COUPON.exec(text) ?? []
  const coupon = off ? { least: inFen(numberOf(least)), off: inFen(numberOf(off)) } : undefined
  const pays = coupon && sum >= coupon.least ? sum - coupon.off : sum
  const rest = !coupon ? '' : pays < sum ? `，用券减${yuan(coupon.off)}，付${yuan(pays)}` : `，不到${yuan(coupon.least)}，券用不了`
  const parts = `${yuan(sum)}${rest}：${[partsOf(asker, wanted), ...terms.map(({ line }) => line)].join('，')}。`
  if (money !== undefined && (ENOUGH.test(text) || LEFT.test(text))) return `${pays > money ? `不够，还差${yuan(pays - money)}` : pays === money ? '刚好够' : `够，还剩${yuan(money - pays)}`}。一共${parts}`
  return SUM.test(text) && (!isPlain || coupon) ? `一共${parts}` : undefined
}

/** What is added or taken off under a condition that they name: "自带杯减3元", "夜里十点后加收30元". */
function termsFor({ goods: { detail }, count }: Wanted, text: string): { line: string; more: number }[] {
  const { hours } = read(text)
  return Array.from(detail.matchAll(/<li>([^<]*?)(减|加收?)(\d+)元[^<]*<\/li>/g)).flatMap(([whole, when, way, amount]) => {
    const line = whole.replace(/<.*?>/g, '')
    const then = read(when).hours
    const isMeant = then ? hours && isWithin(hours.at, then) : likeness(text, when) > 0
    // By what "每层" counts they don't say.
    const times = when.includes('每') ? 0 : way === '减' ? -count : 1
    return isMeant ? [{ line, more: times * Number(amount) * 100 }] : []
  })
}

const yuan = (fen: number) => `${inYuan(fen as Fen)}元`

/** What they name, or have in their wallet or on the card of that shop. */
function moneyIn(asker: Asker, text: string, [{ goods }]: Wanted[]): Fen | undefined {
  const said = MONEY.exec(text.replace(COUPON, ''))?.[1]
  return said ? inFen(numberOf(said)) : /零钱|余额|卡|剩/.test(text) ? moneyHeld(asker, /卡/.test(text) ? goods.shopId : undefined) : undefined
}

/** Each with its price, and its shop where there are several. */
function partsOf({ town }: Asker, wanted: Wanted[]): string {
  const nameOf = ({ goods }: Wanted) => shopOf(town, goods.shopId)!.name
  const isOne = new Set(wanted.map(nameOf)).size === 1
  const parts = wanted.map(one => {
    const { sum, of } = costOf(one)
    return `${one.goods.name}${of && `（${of}）`}${yuan(sum)}${isOne ? '' : `（${nameOf(one)}）`}`
  })
  return `${isOne ? `${nameOf(wanted[0])}的` : ''}${parts.join('，')}`
}

function tellCheaper(asker: Asker, text: string, wanted: Wanted[]): string {
  const [first, next] = wanted.toSorted((a, b) => costOf(a).sum - costOf(b).sum)
  const less = costOf(next).sum - costOf(first).sum
  const called = ({ goods, spec }: Wanted) => first.goods === next.goods && spec ? spec.name : goods.name
  const shops = [...new Set(wanted.map(({ goods }) => shopOf(asker.town, goods.shopId)!))].toSorted((a, b) => asker.place ? distanceBetween(asker.place, a) - distanceBetween(asker.place, b) : 0)
  const near = text.includes('近') && shops.length > 1 ? `${shops[0].name}近一些，${shops.map(shop => `${shop.name}${distanceWords(shop, asker)}`).join('，')}。` : ''
  const which = /贵/.test(text) && !/便宜|划算|省/.test(text) ? `${called(next)}贵，多` : `${called(first)}便宜，少`
  return `${less ? `${which}${yuan(less)}` : '一样贵'}：${partsOf(asker, wanted)}。${near}`
}

const USES = new RegExp(`(${NUMBER})[次节杯]`)
/** "十次卡" is also sold as a product. */
const usesOf = ({ name, card }: Goods) => card?.uses ?? (/卡|[（(]/.test(name) ? numberOf(USES.exec(name)?.[1] ?? '零') || undefined : undefined)

const OFTEN = new RegExp(`(?:每个?|一个?)(星期|周|月).{0,6}?(${NUMBER})[次回趟]`)

/** "十次卡划算还是单次": by what one time costs, or by how often they go. */
function tellCards(asker: Asker, text: string, wanted: Wanted[]): string {
  const { town } = asker
  const [first] = wanted.map(({ goods }) => goods)
  const single: Goods | undefined = wanted.find(({ goods }) => !goods.card && !usesOf(goods))?.goods ?? town.products.find(({ id }) => first.card && id === first.id) ?? town.products.filter(({ shopId, name }) => shopId === first.shopId && name.includes('单次')).at(0)
  const cards = wanted.map(({ goods }): Goods => goods).filter(goods => goods.card ?? usesOf(goods))
  const days = Math.max(30, ...cards.map(({ card }) => card?.days ?? 0))
  const [, span, often] = OFTEN.exec(text) ?? []
  const times = often ? Math.round(numberOf(often) * days / (span === '月' ? 30 : 7)) : undefined
  const ways = [...cards, ...single ? [single] : []].map(goods => {
    const uses = usesOf(goods) ?? (goods.card ? Infinity : 1)
    return { goods, uses, each: goods.price / (uses === Infinity ? times ?? 1 : uses), sum: Math.max(1, Math.ceil((times ?? 1) / uses)) * goods.price }
  }).sort((a, b) => times ? a.sum - b.sum : a.each - b.each)
  const [best, next] = ways
  if (!next) return `${partsOf(asker, [{ goods: first, count: 1, extras: [], at: 0 }])}。`
  if (times) return `${best.goods.name}划算：${days / 30 > 1 ? `${days / 30}个月` : '一个月'}大约${times}次，${ways.map(({ goods, sum }) => `${goods.name}${yuan(sum)}`).join('，')}。`
  return `${best.goods.name}划算，合每次${yuan(Math.round(best.each))}，便宜${yuan(Math.round(next.each - best.each))}${best.uses > 1 ? `，用完能省${yuan(Math.round(next.each * best.uses - best.goods.price))}` : ''}：${ways.map(({ goods }) => `${goods.name}${yuan(goods.price)}`).join('，')}。`
}

function tellHowMany(asker: Asker, wanted: Wanted, money: Fen, asked: string): string {
  const [pack] = packsOf(wanted.goods).toSorted((a, b) => a.price / a.holds - b.price / b.holds).filter(({ price }) => price <= money)
  if (!pack) return `不够，${partsOf(asker, [wanted])}。`
  const packs = Math.floor(money / pack.price)
  const unit = pack.unit ?? asked
  const rest = money - packs * pack.price
  return `${packs * pack.holds}${unit}，一共${yuan(packs * pack.price)}${rest ? `，还剩${yuan(rest)}` : ''}：${partsOf(asker, [{ ...wanted, count: 1, unit: undefined }])}。`
}
