/** What people say next, of what they were just told ("几多钱一碗", "能停车吗"), or to get others like it ("便宜一点的", "换一家"). */
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import { amenities, budgetIn, type Fact } from '../../tools/hearing/conditions'
import { Listener } from '../../tools/hearing/listener'
import { type Need, needs, vocabulary } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { isNoun, plainly, wordsIn } from '../../tools/hearing/words'
import { hasWords } from '../talk/readings'
import { spelledOut } from '../talk/references'
import type { Turn } from '../talk/turn'
import { askOf, askSurely } from './ask-of'
import type { Asker } from './asker'
import { noteWords } from './community/notes'
import type { Conversation } from './conversations'
import { linesOf } from './find/lines'
import { priced } from './find/menu'
import { FOOD, productsOf, shopOf } from './find/town'
import { earsOf } from './hear/ears'
import { PLAIN } from './hear/heard'
import { asksOfShop, shopsNamed } from './hear/names'
import { residentMeans } from './hear/resident-means'
import type { Search } from './hear/search'
import { conditionsIn } from './hear/sentence'
import { isAbility, isHisOwn, isOfTown, isTalk, residents, type TownWish, type Wish } from './hear/wishes'
import { lookFor } from './look-for'
import { tellMine } from './own/records'
import { isKnown } from './own/shops'
import { speaksOfTheirs } from './own/whose'
import type { Answer } from './reply'
import { shownBy, type ToldLast, toldLast } from './told-last'

/** Others like it, or something else altogether: "anew". */
type Next = Fact | 'cheaper' | 'nearer' | 'others' | 'anew'

/** Learned from what people say next. */
export const nexts = new Listener<Next>('residents-next')

/** What a shop is: 奶茶, 火锅. A restaurant that is called by no dish is like any other. */
function kindOf({ name, tags, type, categoryId }: Shop): TownWish | undefined {
  const isMeal = FOOD.includes(categoryId)
  const fits = ({ verb }: Need) => isMeal ? verb === '吃' || verb === '喝' : type === 1 ? verb === '买' : verb !== '吃' && verb !== '喝'
  const known = vocabulary().in([...wordsIn(name), ...tags.flatMap(wordsIn)]).map(({ means }) => means).find(need => !ANY.has(need.name) && fits(need))
  return (known?.name ?? (isMeal ? '好吃的' : undefined)) as TownWish | undefined
}
const ANY = new Set(['好吃的', '家常菜', '喝的', '礼物', '出去玩', '好店', '好物', '上门师傅'])

/** What was told last was found by their last search, or it is a shop that they named: then others of its kind are meant. */
function goOn(asker: Asker, conversation: Conversation, last: ToldLast | undefined, change: (search: Search) => Search, more: boolean): Answer | undefined {
  const { search, seen } = conversation
  const isOf = (shop: Shop) => seen.some(({ list, id }) => list === 'shops' ? id === shop.id : list === 'products' && asker.town.products.some(product => product.id === id && product.shopId === shop.id))
  if (search && (!last?.shop || isOf(last.shop))) return lookFor(asker, change(search), conversation, more)
  const kind = last?.shop && kindOf(last.shop)
  const meaning = kind && residentMeans(residents.offer(kind))
  if (meaning?.is !== 'search') return undefined
  const others = { ...asker, besides: last!.shop!.name, town: { ...asker.town, shops: asker.town.shops.filter(shop => shop !== last!.shop) } }
  const told = lookFor(others, change({ ...meaning.search, ...conditionsIn('', [], read('')), need: needs.get(kind!), said: undefined }), conversation)
  conversation.seen = [...conversation.seen, { list: 'shops', id: last!.shop!.id }]
  return told
}

/** "有冇得奥特曼的" wants such a cake, "有卖花的吗" another shop. */
const SUCH = /(?<![卖修做教][^ ]{1,3})的[吗没不]?$|那[个家条]|包括|包不包|含不含|算不算/
const INCLUDED = /包括|包不包|含不含|算不算/
const REFUSES = /^(?:我们?)?(?:不想|不要|不喜欢|别)[去吃喝看要]?(?!钱).{2,}(?<![吗么呢不])$/
const COMPARES = /哪个[^，]{0,2}(?:划算|便宜|好)|[和跟].*比/
/** "奶茶店那个周末可以做吗" */
const POINTS = /那[个家条]/
const FAILED = /^(?!.*(?:退|投诉)).*(?:打不通|没人接|不接电?话?$|说(?:是|他们?|她)?不(?:修|做|卖|送|接|收|教))/
/** "可以送到高中吗" */
const PLACE = /[送寄带]到[^ ]*/

/** "附近有没有开门的早餐" looks anew, whatever was told. */
const FINDS = /附近|周边|哪里有/

const SURELY = 0.93

/** Less sure than this it may be any of them. */
const HALF = 0.45

/** They name a shop, or a thing that has nothing to do with what was told: "附近有面馆吗" after a hairdresser. */
function namesElse({ town }: Asker, text: string, last: ToldLast): boolean {
  const told = last.shop ? [last.shop.name, last.shop.address, ...linesOf(last.shop, town).map(({ text }) => text)].join() : noteWords(last.note)
  const isTold = (word: string, need?: Need) => [word, ...need?.found ?? []].some(known => told.includes(known))
  const words = wordsIn(text.replace(PLACE, ''))
  const turns = words.flatMap((_, at) => [1, 2, 3].map(length => words.slice(at, at + length).join('')))
  // What is only described, such as 热乎的, the same shop may have.
  const isThing = (wish: Wish) => isOfTown(wish) && wish !== 'offers' && wish !== 'news' && !ANY.has(wish) && !wish.endsWith('的')
  const isElse = (turn: string) => turn.length > 1 && amenities.get(turn) === undefined && residents.wishesOf(turn).some(wish => isThing(wish) && !isTold(turn, needs.get(wish)))
  const [{ name, sure }] = residents.hear(text).wishes
  const isPlain = words.some(isNoun) && sure >= SURELY && isThing(name) && !isTold(name, needs.get(name))
  return shopsNamed(town, text).length > 0 || FINDS.test(text) || !SUCH.test(text) && (isPlain || turns.some(isElse))
}

export function answerNext(asker: Asker, said: string, conversation: Conversation): Answer | undefined {
  const turn = conversation.turns.at(-1)
  if (!turn || !hasWords(said)) return undefined
  const text = plainly(spelledOut(said, conversation.turns, earsOf(asker)))
  const [{ name: wish, sure }] = residents.hear(text).wishes
  const [heard] = nexts.hear(text.replace(PLACE, '送到家')).wishes
  const last = toldLast(asker, conversation.turns, said)
  // "不想吃烧烤" is said of what was looked for.
  if (last && REFUSES.test(text)) return goOn(asker, conversation, last, search => ({ ...search, ...namedIn(text, search) }), true)
  // "李姐那个和亮堂哪个划算": their prices stand side by side.
  const beside = last?.note && COMPARES.test(text) && shopOf(asker.town, turn.shopId)
  if (beside) {
    const [one, other] = [last, { shop: beside }].map(each => askOf(asker, each, '多少钱', 'price')!)
    return { ...other, text: `${one.text}\n${other.text}`, suggestions: [...one.suggestions, ...other.suggestions] }
  }
  // "今天有什么优惠" is a question of its own, whatever it follows.
  if (sure === 1 && isOfTown(wish)) return undefined
  const next = /最便宜/.test(text) ? 'cheaper' : heard?.sure < HALF || heard?.name === 'anew' && POINTS.test(said) || INCLUDED.test(text) ? 'detail' : heard?.name
  // "那个五十块的代金券怎么用"
  const isOffer = next === 'offers' && /券|红包/.test(text)
  // Where it was, and how one calls there, is asked of the shop.
  // "那张呢" is one of them, and "我一共花了多少" speaks of all.
  const isOfTheirs = speaksOfTheirs(read(text).about)
  const isOfRecord = turn.isOwn && (isOfTheirs ? /那[张次笔]|最近一?[次笔]/.test(text) : next !== 'anew') && !(last?.shop && (next === 'address' || next === 'phone'))
  const asked = askedOfTheirs(conversation.turns)
  const own = isOfRecord && isKnown(asker) ? tellMine(asker, { words: text, said: read(text), earlier: plainly(asked) }, residents.hear(asked).wishes) : undefined
  if (own && !own.isMissing) return own
  // "电话没人接，我要退款" asks for no number, and "还有什么活动" after news for other news.
  if (!next || isOfTheirs || OF_THEMSELVES.has(wish) && sure >= PLAIN || next === 'offers' && last?.note && !/券|优惠/.test(text)) return undefined
  // Who was no help isn't told again: "他电话打不通", "打了，说不修手机".
  if (last && FAILED.test(text)) return goOn(asker, conversation, last, search => search, true)
  // "刚喝了酒能泡不" sounds like something else, and still the shop may speak of just that.
  if (next === 'anew' || last && !isOffer && namesElse(asker, text, last)) return last && !turn.isOwn && asksOfShop(text) && !shopsNamed(asker.town, text).length ? askSurely(asker, last, text) : undefined
  if (next === 'others') return goOn(asker, conversation, last, search => search, true)
  if (next === 'cheaper' || next === 'nearer') {
    const found = goOn(asker, conversation, last, search => ({ ...search, ...namedIn(text, search), ...next === 'cheaper' && budgetIn(text) === undefined && { order: 'cheap' } }), false)
    if (!found || !/便宜|贵/.test(text) || !last || !isSame(last, found)) return found
    const { shop, product } = last
    const isCheaper = ({ category, price }: Product) => category === product?.category && price < product.price
    const cheaper = shop ? productsOf(asker.town, shop.id).filter(isCheaper).toSorted((a, b) => a.price - b.price).slice(0, 3) : []
    if (cheaper.length) return { ...found, text: `${shop!.name}更便宜的有${cheaper.map(priced).join('、')}。`, told: cheaper[0] }
    return { ...found, text: `没有更便宜的了${shop ? `，最便宜的就是${product ? priced(product) : shop.name}` : ''}。` }
  }
  if (!last) return undefined
  // "开发票不" is told of all shops alike, and an order can be cancelled once there is one.
  const isWay = (next === 'detail' || turn.isOwn || next !== 'price' && HOW.test(text)) && isAbility(wish) && !isTalk(wish) && wish !== 'booking' && sure >= PLAIN && (turn.isOwn || !isHisOwn(wish))
  if (isOffer) return askOf(asker, last, text, 'offers')
  // "星期天有课不" asks whether it is open then.
  const isOfDay = next === 'hours' && read(text).days.length > 0
  return (BY_OTHERS.has(next) || isOfDay ? undefined : askSurely(asker, last, text)) ?? (isWay ? undefined : askOf(asker, last, text, turn.isOwn && !OF_SHOP.has(next) ? 'detail' : next))
}

/** The question on what they have, with all that was asked on about it. */
function askedOfTheirs(turns: Turn[]): string {
  const first = turns.findLastIndex(({ question, isOwn }) => !isOwn || speaksOfTheirs(read(question).about))
  return turns.slice(turns[first]?.isOwn ? first : first + 1).map(({ question }) => question).join('，')
}

/** Of what somebody has there the shop tells no more than this. */
const OF_SHOP = new Set<Next>(['address', 'phone', 'hours'])
const HOW = /怎么|在哪里?[写看发领找]/

/** What others say of it, and how one books, no line of the shop tells better. */
/** No shop knows of their money, their bookings and what they write. */
const OF_THEMSELVES = new Set<Wish>(['refund', 'complaining', 'balance', 'coupons', 'orders', 'cancel', 'reviewing', 'posting', 'address', 'company'])
const BY_OTHERS = new Set<Next>(['reviews', 'booking'])

/** What was told before comes first again. */
function isSame({ shop, product, shown }: ToldLast, found: Answer): boolean {
  const now = shownBy(found)
  return shop ? now.shopId === shop.id && (!product || now.product === product.name) : now.notes?.at(0)?.id === shown.id
}

/** Only what they say now: the rest stays as it was. */
const namedIn = (text: string, { need }: Search): Partial<Search> =>
  Object.fromEntries(Object.entries(conditionsIn(text, wordsIn(text), read(text), need)).filter(([, value]) => Array.isArray(value) ? value.length : value !== undefined))
