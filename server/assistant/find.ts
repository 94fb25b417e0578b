/** Looks in the town's records for what was asked: shops and goods, what neighbours offer, posts, coupons. */
import { distanceBetween } from '../../src/utils/format'
import type { Post, ServicePost } from '../community/tables'
import { isNoun, plainly, wordsIn } from '../hearing/words'
import type { Product } from '../products/tables'
import { type Found, searchAmong } from '../shops/search'
import type { Shop } from '../shops/tables'
import type { Notices } from './abilities/notices'
import { type Asker, districtOf } from './asker'
import { allows, chooseProducts, chooseShops, type Condition, MEALS } from './choose'
import { coreOf, isCalled } from './menu'
import { likeness } from './names'
import { isParticular, type Need, needOf } from './needs'
import { linesOf } from './quotes'
import type { Search } from './sentence'
import type { Offer } from './suggestions'
import { productsOf } from './town'
import type { Thing } from './understand'

export interface Finding {
  shops: readonly Shop[]
  products: Product[]
  services: ServicePost[]
  posts: Post[]
  offers: Offer[]
  /** What was looked for in the records. */
  words: string[]
  /** Something that was asked for and that nobody here has on record; empty where it has no name. */
  missing?: string
  /** Would have it, and isn't open these days. */
  closed?: Shop
  dropped: Condition[]
}

const FEW = 3
const SECOND_HAND = 6
/** What weighs less is only told in passing. */
const IN_MENU = 4
/** Where one eats or drinks. */
const FOOD = [MEALS, 18, 19]
/** Nobody comes from so far, in metres. */
export const FAR = 30000

export function find(asker: Asker, search: Search, seen: Thing[]): Finding {
  const { need, among, said } = search
  const words = need?.found ?? (said ? [said] : [])
  const finding: Finding = { shops: [], products: [], services: [], posts: [], offers: [], words, dropped: [] }
  const fresh: Fresh = (list, rows) => rows.filter(({ id }) => !seen.some(thing => thing.list === list && thing.id === id)).slice(0, FEW)
  if (among === 'posts') return { ...finding, ...findPosts(asker, search, search.notices!, fresh) }

  const shops = shopsFor(asker, search, words)
  if (among === 'offers') return { ...finding, shops: need ? shops.map(({ row }) => row) : [], offers: fresh('coupons', findOffers(asker, search, words.length || need?.categories ? shops : undefined)) }

  const closed = new Set(asker.town.shops.filter(({ open }) => !open).map(({ id }) => id))
  const products = goodsFor(asker, search, shops).filter(({ row }) => !closed.has(row.shopId))
  if (products.length) {
    const { rows, dropped } = chooseProducts(asker, search, products, seen)
    return { ...finding, products: rows, dropped }
  }
  return { ...finding, ...findHelp(asker, search, shops, seen, fresh) }
}

type Fresh = <Row extends { id: number }>(list: Thing['list'], rows: Row[]) => Row[]

/** Shops and neighbours who may help, or what the community knows of it. */
function findHelp(asker: Asker, search: Search, shops: Found<Shop>[], seen: Thing[], fresh: Fresh): Partial<Finding> {
  const { need, said } = search
  const services = fresh('services', servicesWith(asker, need?.neighbours ?? [], search))
  const { rows, dropped } = chooseShops(asker, search, shops, seen)
  // "能看到河的店" leads to none that only sells something.
  if (!need && dropped.includes('amenities')) return { dropped }
  // A neighbour is better than a shop in another district.
  const own = services.length && dropped.includes('district') ? [] : rows
  if (!own.length && !services.length) {
    // A neighbour may sell what no shop has.
    const used = need?.verb === '买' && said ? newest(asker.town.posts.filter(post => post.type === SECOND_HAND && postText(post).includes(said))) : []
    return { posts: fresh('posts', used), missing: said, closed: shops.find(({ row, weight }) => !row.open && weight >= IN_MENU)?.row }
  }
  // What no shop writes of itself, somebody in the community may have told.
  const told = dropped.includes('amenities') && said ? findByWord(asker, [said, ...need?.found ?? []]).filter(post => search.amenities.some(({ found }) => found.some(word => postText(post).includes(word)))).slice(0, 1) : []
  return { shops: own, services, dropped, posts: told, missing: missingFrom(asker, search, own) }
}

/** What he calls by its name, and none of these shops writes of. */
function missingFrom({ town }: Asker, search: Search, shops: Shop[]): string | undefined {
  const { need, said } = search
  if (!need || need.verb === '找') return undefined
  if (!said) return need.verb === '买' && !isGeneral(search) ? '' : undefined
  const words = wordsIn(said)
  // 伙锅 is a slip for what they do have, and 提神 no thing.
  const isName = said.length === 1 || words.some(word => word.length > 1) && (isNoun(words.at(-1)!) || said.length > 2)
  // "豆浆油条" are two things.
  const things = words.every(word => needOf(word) === need) ? words : [said]
  const isThere = (shop: Shop) => things.some(thing => productsOf(town, shop.id).some(product => isCalled(product, thing)) || need.verb !== '买' && linesOf(shop, town).some(line => line.includes(thing)))
  return isName && isParticular(need, said) && !shops.some(isThere) ? said : undefined
}

/** Wants fruit or flowers, whichever. */
const isGeneral = ({ need, said, text }: Search) => Boolean(need) && (said ? !isParticular(need!, said) : !need!.found.length || [need!.name, ...need!.any].some(word => text.includes(word)))

/** Who asks for 热干面 gets it, where there is some, before other noodles. A cake shop has 牛奶吐司, and no milk. */
function shopsFor(asker: Asker, search: Search, words: string[]): Found<Shop>[] {
  const { need, said = '', amenities } = search
  // A place to be is nobody who comes to the house.
  const fitting = shopsWith(asker, words, need).filter(({ row }) => words.length || need?.categories || amenities.length || row.type !== 3)
  const named = need && said.length > 1 ? shopsWith(asker, [said]).filter(({ weight }) => weight >= IN_MENU) : []
  const kin = named.filter(({ row }) => fitting.some(found => found.row === row))
  // Who grinds knives is found by his own word for it, whoever else comes to the house.
  const exact = kin.length || need?.verb !== '找' ? kin : named
  if (exact.some(({ row }) => districtOf(row) === asker.district)) return exact
  // Where one may bring a dog matters more than whether it is a restaurant or a café.
  const isWide = amenities.length && need && !need.found.length && !fitting.some(({ row }) => allows(row, asker, search))
  const wide = isWide ? shopsWith(asker, []).filter(({ row }) => (need.verb === '找' || FOOD.includes(row.categoryId)) && allows(row, asker, search)) : []
  // Who wants to eat a meal comes before who serves coffee.
  const meals = need?.verb === '吃' ? wide.filter(({ row }) => row.categoryId === MEALS) : []
  return meals.length ? meals : wide.length ? wide : fitting
}

/** So many characters are no chance. */
const TELLING = 3
const RUN = 4

/** What a shop itself calls so, though nobody taught it: 茶艺体验课. */
export function calledHere({ store, town }: Asker, text: string): string | undefined {
  const words = wordsIn(text)
  const runs = words.flatMap((_, start) => Array.from({ length: RUN }, (_, more) => words.slice(start, start + more + 1).join(''))).filter(run => run.length >= TELLING && !/[哪吗有么谁]/.test(run))
  return [...new Set(runs)].sort((a, b) => b.length - a.length).find(run => searchAmong(store, 'shop', town.shops, [[run]]).some(({ weight }) => weight >= IN_MENU))
}

const tells = ({ intro }: Shop, word: string) => word.length > 1 && wordsIn(plainly(intro)).includes(word)

/** By name, tags and menu; an introduction counts for what it says as a word, and by no chance of its characters. */
function shopsWith({ store, town }: Asker, words: string[], need?: Need): Found<Shop>[] {
  const categories: number[] | undefined = need?.categories
  const found = searchAmong(store, 'shop', town.shops, words.length ? [words] : [])
    .filter(({ row }) => !categories || categories.includes(row.categoryId))
    .filter(({ row, weight }) => !words.length || weight >= IN_MENU || words.some(word => tells(row, word)))
  // What answers less than half as well as the best is left out.
  return found.filter(({ weight }) => weight * 2 >= found[0].weight)
}

/** "书店几点关" and "24小时便利店" are about the shop, not about its goods. */
const asksForPlace = ({ text, open, amenities }: Search) => /(店|超市|馆|市场)(?!.*(多少钱|卖))|在哪|几点|怎么走|电话|地址/.test(text) || open !== undefined || amenities.length > 0

/** What is bought is shown itself, and so is a dish that is called by its name. */
function goodsFor({ town, district }: Asker, search: Search, shops: Found<Shop>[]): Found<Product>[] {
  const { need, said = '', text, fact } = search
  if (asksForPlace(search)) return []
  const near = new Set(town.shops.filter(shop => districtOf(shop) === district).map(({ id }) => id))
  const plain = text.replaceAll(' ', '')
  const called = town.products.filter(product => near.has(product.shopId) && coreOf(product).length > 2 && plain.includes(coreOf(product)))
  if (called.length) return called.map(row => ({ row, weight: row.name.length }))
  const ids = new Set(shops.map(({ row }) => row.id))
  const shelf = town.products.filter(({ shopId }) => ids.has(shopId))
  const priced = fact === 'price' && need?.verb !== '找' && said.length > 1 ? shelf.filter(product => near.has(product.shopId) && isCalled(product, said)) : []
  if (priced.length || need?.verb !== '买') return priced.map(row => ({ row, weight: 1 }))
  if (!need.found.length) return bestsellers(town.products)
  const exact = said && isParticular(need, said) ? shelf.filter(product => isCalled(product, said)) : []
  if (exact.length) return exact.map(row => ({ row, weight: 2 }))
  // What is named first is what is meant before all.
  const weightOf = (product: Product) => need.found.length - need.found.findIndex(word => goodsText(product).includes(word))
  return isGeneral(search) ? shelf.map(row => ({ row, weight: weightOf(row) })).filter(({ weight }) => weight <= need.found.length) : []
}

const goodsText = ({ name, category, tags }: Product) => `${name},${category},${tags}`.toLowerCase()

/** One product of every retail shop. */
const bestsellers = (products: readonly Product[]): Found<Product>[] =>
  [...new Map(products.filter(({ type }) => type === 1).sort((a, b) => a.sales - b.sales).map(product => [product.shopId, product])).values()].map(row => ({ row, weight: 1 }))

/** What can be claimed, of these shops or of all. Who asks for red packets gets no coupons. */
function findOffers({ offers }: Asker, { text }: Search, shops?: Found<Shop>[]): Offer[] {
  const ids = shops && new Set(shops.map(({ row }) => row.id))
  const cash = text.includes('红包') && !text.includes('券')
  return offers.filter(offer => (!ids || ids.has(offer.business_id ?? 0)) && (!cash || offer.is_redpacket))
}

/** Who is named by the very words comes alone; who is near comes before who isn't. */
function servicesWith({ town, place }: Asker, words: string[], { text }: Search): ServicePost[] {
  const having = (textOf: (service: ServicePost) => string) => town.services.filter(service => words.some(known => textOf(service).includes(known)))
  const called = having(({ title, tags }) => `${title},${tags}`)
  const found = called.length ? called : having(({ categoryName, description }) => `${categoryName},${description}`)
  const fit = (service: ServicePost) => likeness(text, service.title + service.description)
  const away = (service: ServicePost) => place ? distanceBetween(place, service) : 0
  const fitting = found.some(fit) ? found.filter(fit) : found
  const near = fitting.filter(service => away(service) < FAR)
  return (near.length ? near : fitting).sort((a, b) => fit(b) - fit(a) || away(a) - away(b))
}

const postText = ({ title, content, tags, extra }: Post) => [title, content, tags, extra?.category_name, extra?.company_name].join()
const newest = (posts: Post[]) => posts.sort((a, b) => b.createdAt.localeCompare(a.createdAt))

const findByWord = ({ town }: Asker, words: string[]) => newest(town.posts.filter(post => post.type < 3 && words.some(word => postText(post).includes(word))))

/** The newest first; what is asked for chooses among them, and is named when there is none. */
function findPosts({ town }: Asker, { text, said }: Search, { types, found, isExact }: Notices, fresh: Fresh): Partial<Finding> {
  const all = newest(town.posts.filter(post => types.includes(post.type) && (!found || found.some(word => postText(post).includes(word)))))
  // "义诊在哪里" asks for one kind of event, "捡到身份证" for more than anything that was found.
  const name = said ?? found?.find(word => text.includes(word))
  const fitting = all.filter(post => name && postText(post).includes(name))
  if (fitting.length) return { posts: fresh('posts', fitting) }
  // Who asks for a cinema reads nothing else that is new.
  return { posts: name && isExact ? [] : fresh('posts', all), missing: isExact ? name : said }
}
