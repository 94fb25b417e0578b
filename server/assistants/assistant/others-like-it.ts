/** Others like what was told last: what they looked for is looked for again, with what they say now. */
import { priced } from '../../catalog/products/in-words'
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import { budgetIn } from '../../tools/hearing/conditions'
import { isBroad, type Need, needs, vocabulary } from '../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { read } from '../../tools/hearing/said'
import { wordsIn } from '../../tools/hearing/words'
import type { Turn } from '../talk/turn'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import { coreOf } from './find/menu'
import { FOOD, productsOf } from './find/town'
import { waresAt } from './find/wares'
import { residentMeans } from './hear/resident-means'
import type { Search } from './hear/search'
import { conditionsIn } from './hear/sentence'
import { waresLike } from './hear/wanted'
import { residents, type TownWish } from './hear/wishes'
import { lookFor } from './look-for'
import type { Answer } from './reply'
import { callShop } from './tell/suggestions'
import { shownBy, type Told } from './thread'

export type Change = 'cheaper' | 'nearer' | 'others'

export function tellOthers(asker: Asker, text: string, change: Change, conversation: Conversation, last?: Told): Answer | undefined {
  const named = last?.shop && !isFound(last.shop, asker, conversation) ? last.shop : undefined
  const search = named ? searchLike(named) : conversation.search
  if (!search) return undefined
  const said = conditionsSaid(text, search.need)
  const order = change !== 'cheaper' ? said.order : budgetIn(text) === undefined ? 'cheap' : undefined
  const there = last && (order === 'cheap' || order === 'dear') ? pricedOtherwise(asker, last, order) : undefined
  if (named && there?.products) return { ...there, suggestions: callShop(named) }
  const refused = read(text).without
  const wanted = { ...search, ...said, ...order && { order }, without: [...search.without, ...refused ? [refused] : []] }
  const found = lookFor(named ? without(named, asker) : asker, wanted, conversation, change === 'others' && !named && !refused)
  return there && isSame(last!, found) ? { ...found, ...there } : found
}

/** By their last search, and not by its name. */
const isFound = ({ id }: Shop, { town }: Asker, { search, seen }: Conversation) =>
  search !== undefined && seen.some(thing => thing.list === 'shops' ? thing.id === id : thing.list === 'products' && productsOf(town, id).some(product => product.id === thing.id))

/** Of a shop that they named others of its kind are meant. */
function searchLike(shop: Shop): Search | undefined {
  const kind = kindOf(shop)
  const meaning = kind && residentMeans(residents.offer(kind))
  return meaning?.is === 'search' ? { ...meaning.search, ...conditionsIn('', [], read('')), need: needs.get(kind!), said: undefined } : undefined
}

/** What a shop is: 奶茶, 火锅. A restaurant that is called by no dish is like any other. */
function kindOf({ name, tags, categoryId }: Shop): TownWish | undefined {
  const known = vocabulary().in([name, ...tags].flatMap(wordsIn)).find(({ means }) => !isBroad(means))
  return (known?.means.name ?? (FOOD.includes(categoryId) ? '好吃的' : undefined)) as TownWish | undefined
}

const without = (shop: Shop, asker: Asker): Asker => ({ ...asker, besides: shop.name, town: { ...asker.town, shops: asker.town.shops.filter(other => other !== shop) } })

/** Only what they say now: the rest stays as it was. */
const conditionsSaid = (text: string, need?: Need): Partial<Search> =>
  Object.fromEntries(Object.entries(conditionsIn(text, wordsIn(text), read(text), need)).filter(([, value]) => Array.isArray(value) ? value.length : value !== undefined))

/** "一百块左右的" */
export const hasConditions = (text: string): boolean => Object.keys(conditionsSaid(text)).length > 0

/** What was told before comes first again. */
function isSame({ shop, product, shown }: Told, found: Answer): boolean {
  const now = shownBy(found)
  return shop ? now.shopId === shop.id && (!product || now.product === product.name) : now.notes?.at(0)?.id === shown.id
}

const FEW = 3
const HOW = { cheap: '便宜', dear: '贵' }
type Dearness = keyof typeof HOW

/** From that end of what it sells. */
const byPrice = ({ town }: Asker, { id }: Shop, order: Dearness) =>
  productsOf(town, id).toSorted((a, b) => order === 'cheap' ? a.price - b.price : b.price - a.price)

/** On a shelf the end of a name tells what it is: oil is no dearer rice. */
const isLike = (one: Product, other: Product) => one.category === other.category && (one.type !== 1 || coreOf(one).at(-1) === coreOf(other).at(-1))

/** The same shop may have something cheaper, or dearer; else it was the end. */
function pricedOtherwise(asker: Asker, { shop, product }: Told, order: Dearness): Pick<Answer, 'text' | 'products'> {
  const all = shop ? byPrice(asker, shop, order).filter(one => !product || isLike(one, product)) : []
  const others = product ? all.slice(0, all.findIndex(({ price }) => price === product.price)).slice(0, FEW) : []
  if (others.length) return { text: `${shop!.name}更${HOW[order]}的有${others.map(priced).join('、')}。`, products: others }
  return { text: `没有更${HOW[order]}的了${shop && all.length ? `，${shop.name}里最${HOW[order]}的是${priced(all[0])}` : ''}。` }
}

/** "最贵的是哪个", "第二便宜的呢" */
const MOST = new RegExp(`(?:最|第(${NUMBER}))(便宜|贵)`)

/** After what one shop has they mean the dearest of that, or the cheapest. */
export function tellMost(asker: Asker, { shop }: Told, text: string, turns: Turn[]): Answer | undefined {
  const [said, place = '1', how] = MOST.exec(text) ?? []
  const whose = new Set(turns.at(-1)?.cards?.map(({ shopId }) => shopId))
  if (!shop || !how || whose.size > 1) return undefined
  // "最便宜的咖啡", or of all that was shown
  const named = waresLike(waresAt(asker, [shop]), text).map(({ product }) => product)
  const shown = turns.findLast(({ cards = [] }) => cards.length > 1)?.cards ?? []
  const all = byPrice(asker, shop, how === HOW.cheap ? 'cheap' : 'dear')
  const kinds = all.filter(({ name }) => shown.some(({ called, shopId }) => called === name && shopId === shop.id)).map(({ category }) => category)
  const told = all.filter(product => named.length ? named.includes(product) : !kinds.length || kinds.includes(product.category)).at(numberOf(place) - 1)
  return told && { text: `${shop.name}里${said}的是${priced(told)}。`, products: [told], suggestions: callShop(shop) }
}
