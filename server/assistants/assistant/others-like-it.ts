/** Others like what was told last: what they looked for is looked for again, with what they say now. */
import type { Product } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import { budgetIn } from '../../tools/hearing/conditions'
import { isBroad, type Need, needs, vocabulary } from '../../tools/hearing/needs'
import { read } from '../../tools/hearing/said'
import { wordsIn } from '../../tools/hearing/words'
import type { Asker } from './asker'
import type { Conversation } from './conversations'
import { priced } from './find/menu'
import { FOOD, productsOf } from './find/town'
import { residentMeans } from './hear/resident-means'
import type { Search } from './hear/search'
import { conditionsIn } from './hear/sentence'
import { residents, type TownWish } from './hear/wishes'
import { lookFor } from './look-for'
import type { Answer } from './reply'
import { shownBy, type ToldLast } from './told-last'

export type Change = 'cheaper' | 'nearer' | 'others'

export function tellOthers(asker: Asker, text: string, change: Change, conversation: Conversation, last?: ToldLast): Answer | undefined {
  const named = last?.shop && !isFound(last.shop, asker, conversation) ? last.shop : undefined
  const search = named ? searchLike(named) : conversation.search
  if (!search) return undefined
  const order = change === 'cheaper' && budgetIn(text) === undefined ? { order: 'cheap' as const } : {}
  const refused = read(text).without
  const wanted = { ...search, ...conditionsSaid(text, search.need), ...order, without: [...search.without, ...refused ? [refused] : []] }
  const found = lookFor(named ? without(named, asker) : asker, wanted, conversation, change === 'others' && !named && !refused)
  return last && order.order && isSame(last, found) ? tellCheapest(asker, last, found) : found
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
function kindOf({ name, tags, type, categoryId }: Shop): TownWish | undefined {
  const isMeal = FOOD.includes(categoryId)
  const fits = ({ verb }: Need) => isMeal ? verb === '吃' || verb === '喝' : type === 1 ? verb === '买' : verb !== '吃' && verb !== '喝'
  const known = vocabulary().in([...wordsIn(name), ...tags.flatMap(wordsIn)]).map(({ means }) => means).find(need => !isBroad(need) && fits(need))
  return (known?.name ?? (isMeal ? '好吃的' : undefined)) as TownWish | undefined
}

const without = (shop: Shop, asker: Asker): Asker => ({ ...asker, besides: shop.name, town: { ...asker.town, shops: asker.town.shops.filter(other => other !== shop) } })

/** Only what they say now: the rest stays as it was. */
const conditionsSaid = (text: string, need?: Need): Partial<Search> =>
  Object.fromEntries(Object.entries(conditionsIn(text, wordsIn(text), read(text), need)).filter(([, value]) => Array.isArray(value) ? value.length : value !== undefined))

/** "一百块左右的" */
export const hasConditions = (text: string): boolean => Object.keys(conditionsSaid(text)).length > 0

/** What was told before comes first again. */
function isSame({ shop, product, shown }: ToldLast, found: Answer): boolean {
  const now = shownBy(found)
  return shop ? now.shopId === shop.id && (!product || now.product === product.name) : now.notes?.at(0)?.id === shown.id
}

const FEW = 3

/** The same shop may have something cheaper. */
function tellCheapest({ town }: Asker, { shop, product }: ToldLast, found: Answer): Answer {
  const isCheaper = ({ category, price }: Product) => category === product?.category && price < product.price
  const cheaper = shop ? productsOf(town, shop.id).filter(isCheaper).toSorted((a, b) => a.price - b.price).slice(0, FEW) : []
  if (cheaper.length) return { ...found, text: `${shop!.name}更便宜的有${cheaper.map(priced).join('、')}。`, told: cheaper[0] }
  const [least] = shop ? productsOf(town, shop.id).toSorted((a, b) => a.price - b.price) : []
  return { ...found, text: `没有更便宜的了${product ? `，最便宜的就是${priced(product)}` : least ? `，${shop!.name}里最便宜的是${priced(least)}` : ''}。` }
}
