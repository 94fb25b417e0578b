/** Looks in the town's records for what was asked: shops and goods, what neighbours offer, posts, coupons. */
import { distanceBetween } from '../../src/utils/format'
import type { Post, ServicePost } from '../community/tables'
import { plainly, wordsIn } from '../hearing/words'
import type { Product } from '../products/tables'
import { type Found, searchAmong } from '../shops/search'
import type { Shop } from '../shops/tables'
import type { Notices } from './abilities/notices'
import { type Asker, districtOf } from './asker'
import { allows, chooseProducts, chooseShops, type Condition } from './choose'
import { firstIn, likeness } from './names'
import type { Need } from './needs'
import type { Search } from './sentence'
import type { Offer } from './suggestions'
import type { Thing } from './understand'

export interface Finding {
  shops: readonly Shop[]
  products: Product[]
  services: ServicePost[]
  posts: Post[]
  offers: Offer[]
  /** What was looked for in the records. */
  words: string[]
  /** Something that was asked for and that nobody here has on record. */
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
const FOOD = [17, 18, 19]
const MEALS = 17
/** Nobody comes from so far, in metres. */
export const FAR = 30000

export function find(asker: Asker, search: Search, seen: Thing[]): Finding {
  const { need, among, said = '' } = search
  const words = need ? need.found : said ? [said] : []
  const finding: Finding = { shops: [], products: [], services: [], posts: [], offers: [], words, dropped: [] }
  const fresh = <Row extends { id: number }>(list: Thing['list'], rows: Row[]) =>
    rows.filter(({ id }) => !seen.some(thing => thing.list === list && thing.id === id)).slice(0, FEW)
  if (among === 'posts') return { ...finding, ...findPosts(asker, search, search.notices!, rows => fresh('posts', rows)) }

  const shops = shopsFor(asker, search, words)
  if (among === 'offers') return { ...finding, shops: need ? shops.map(({ row }) => row) : [], offers: fresh('coupons', findOffers(asker, search, words.length || need?.categories ? shops : undefined)) }

  const closed = new Set(asker.town.shops.filter(({ open }) => !open).map(({ id }) => id))
  const products = goodsFor(asker, search, shops).filter(({ row }) => !closed.has(row.shopId))
  if (products.length) {
    const { rows, dropped } = chooseProducts(asker, search, products, seen)
    return { ...finding, products: rows, dropped }
  }
  const services = fresh('services', servicesWith(asker, need?.neighbours ?? [], search))
  const { rows, dropped } = chooseShops(asker, search, shops, seen)
  // "能看到河的店" leads to none that only sells something.
  if (!need && dropped.includes('amenities')) return { ...finding, dropped }
  // A neighbour is better than a shop in another district.
  const own = services.length && dropped.includes('district') ? [] : rows
  if (!own.length && !services.length) {
    // A neighbour may sell what no shop has.
    const used = need?.verb === '买' && said.length > 1 ? newest(asker.town.posts.filter(post => post.type === SECOND_HAND && postText(post).includes(said))) : []
    return { ...finding, posts: fresh('posts', used), missing: said, closed: shops.find(({ row, weight }) => !row.open && weight >= IN_MENU)?.row }
  }
  // What no shop writes of itself, somebody in the community may have told.
  const told = dropped.includes('amenities') && said ? findByWord(asker, [said, ...words]).filter(post => search.amenities.some(({ found }) => found.some(word => postText(post).includes(word)))).slice(0, 1) : []
  return { ...finding, shops: own, services, dropped, posts: told, missing: isSingle(search) && !own.some(shop => tells(shop, said)) ? said : undefined }
}

/** 枇杷, and not any fruit. */
const isSingle = ({ need, said = '' }: Search) => need?.verb === '买' && said.length > 1 && !need.any.includes(said) && !said.includes(need.name)

/** Who asks for 热干面 gets it, where there is some, before other noodles. A cake shop has 牛奶吐司, and no milk. */
function shopsFor(asker: Asker, search: Search, words: string[]): Found<Shop>[] {
  const { need, said = '', amenities } = search
  // A place to be is nobody who comes to the house.
  const fitting = shopsWith(asker, words, need).filter(({ row }) => words.length || need?.categories || row.type !== 3)
  const named = need && said.length > 1 ? shopsWith(asker, [said]).filter(({ weight }) => weight >= IN_MENU) : []
  const kin = named.filter(({ row }) => fitting.some(found => found.row === row))
  // Who grinds knives is found by his own word for it, whoever else comes to the house.
  const exact = kin.length || need?.verb !== '找' ? kin : named
  if (exact.some(({ row }) => districtOf(row) === asker.district)) return exact
  // Where one may bring a dog matters more than whether it is a restaurant or a café.
  const isWide = amenities.length && need && !need.found.length && !fitting.some(({ row }) => allows(row, search))
  const wide = isWide ? shopsWith(asker, []).filter(({ row }) => (need.verb === '找' || FOOD.includes(row.categoryId)) && allows(row, search)) : []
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

const cores = new WeakMap<Product, string>()
/** A dish without what its name adds in brackets; a city has too many to reckon it at each question. */
function coreOf(product: Product): string {
  const known = cores.get(product)
  if (known !== undefined) return known
  const core = plainly(product.name.replace(/[（(\s].*/, ''))
  cores.set(product, core)
  return core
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
  const { need, said = '', text } = search
  const near = new Set(town.shops.filter(shop => districtOf(shop) === district).map(({ id }) => id))
  const plain = text.replaceAll(' ', '')
  const called = town.products.filter(product => coreOf(product).length > 2 && plain.includes(coreOf(product)) && near.has(product.shopId))
  if (called.length && !asksForPlace(search)) return called.map(row => ({ row, weight: row.name.length }))
  if (asksForPlace(search)) return []
  if (search.fact === 'price' && said.length > 1) {
    const priced = town.products.filter(({ name, shopId }) => near.has(shopId) && shops.some(({ row }) => row.id === shopId) && name.includes(said))
    if (priced.length) return priced.map(row => ({ row, weight: 1 }))
  }
  if (need?.verb !== '买') return []
  if (!need.found.length) return bestsellers(town.products)
  const ids = new Set(shops.map(({ row }) => row.id))
  const shelf = town.products.filter(({ shopId }) => ids.has(shopId))
  // 裙子 is 连衣裙 on the label.
  const stem = said.replace(/(?<=.)[子店]$/, '')
  const exact = shelf.filter(product => goodsText(product).includes(stem))
  if (exact.length) return exact.map(row => ({ row, weight: 2 }))
  return isSingle(search) ? [] : shelf.filter(product => need.found.some(word => goodsText(product).includes(word))).map(row => ({ row, weight: 1 }))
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
function findPosts({ town }: Asker, { text, said = '' }: Search, { types, found, isExact }: Notices, fresh: (rows: Post[]) => Post[]): Partial<Finding> {
  const all = newest(town.posts.filter(post => types.includes(post.type) && (!found || found.some(word => postText(post).includes(word)))))
  // "义诊在哪里" asks for one kind of event, "捡到身份证" for more than anything that was found.
  const kinds = (found ?? []).filter(word => word !== '活动' && text.includes(word))
  const words = [...said.length > 1 ? [said] : [], ...kinds]
  const name = firstIn(all.map(postText), words)
  const fitting = all.filter(post => name && postText(post).includes(name))
  if (fitting.length) return { posts: fresh(fitting) }
  // Who asks for a cinema reads nothing else that is new.
  return { posts: words.length && isExact ? [] : fresh(all), missing: words[0] }
}
