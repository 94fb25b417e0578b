/** Others like what was told last: another shop, something cheaper, or what they don't refuse. */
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

/** Of what they looked for, and what was told of it last. */
export interface Looking { asker: Asker; conversation: Conversation; last?: ToldLast; text: string }

/** What a shop is: 奶茶, 火锅. A restaurant that is called by no dish is like any other. */
function kindOf({ name, tags, type, categoryId }: Shop): TownWish | undefined {
  const isMeal = FOOD.includes(categoryId)
  const fits = ({ verb }: Need) => isMeal ? verb === '吃' || verb === '喝' : type === 1 ? verb === '买' : verb !== '吃' && verb !== '喝'
  const known = vocabulary().in([...wordsIn(name), ...tags.flatMap(wordsIn)]).map(({ means }) => means).find(need => !isBroad(need) && fits(need))
  return (known?.name ?? (isMeal ? '好吃的' : undefined)) as TownWish | undefined
}

/** What was told last was found by their last search, or it is a shop that they named: then others of its kind are meant. */
function goOn({ asker, conversation, last }: Looking, change: (search: Search) => Search, more: boolean): Answer | undefined {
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

export const tellOthers = (looking: Looking): Answer | undefined => goOn(looking, search => search, true)

/** "不想吃烧烤" */
export const tellWithout = (looking: Looking): Answer | undefined => goOn(looking, search => ({ ...search, ...namedIn(looking.text, search) }), true)

const FEW = 3

export function tellCheaper(looking: Looking, isOfPrice: boolean): Answer | undefined {
  const { asker: { town }, text, last } = looking
  const found = goOn(looking, search => ({ ...search, ...namedIn(text, search), ...isOfPrice && budgetIn(text) === undefined && { order: 'cheap' } }), false)
  if (!found || !/便宜|贵/.test(text) || !last || !isSame(last, found)) return found
  const { shop, product } = last
  const isCheaper = ({ category, price }: Product) => category === product?.category && price < product.price
  const cheaper = shop ? productsOf(town, shop.id).filter(isCheaper).toSorted((a, b) => a.price - b.price).slice(0, FEW) : []
  if (cheaper.length) return { ...found, text: `${shop!.name}更便宜的有${cheaper.map(priced).join('、')}。`, told: cheaper[0] }
  return { ...found, text: `没有更便宜的了${shop ? `，最便宜的就是${product ? priced(product) : shop.name}` : ''}。` }
}

/** What was told before comes first again. */
function isSame({ shop, product, shown }: ToldLast, found: Answer): boolean {
  const now = shownBy(found)
  return shop ? now.shopId === shop.id && (!product || now.product === product.name) : now.notes?.at(0)?.id === shown.id
}

/** Only what they say now: the rest stays as it was. */
const namedIn = (text: string, { need }: Search): Partial<Search> =>
  Object.fromEntries(Object.entries(conditionsIn(text, wordsIn(text), read(text), need)).filter(([, value]) => Array.isArray(value) ? value.length : value !== undefined))
