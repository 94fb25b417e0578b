/** Looks in the town's records for what was asked: shops and goods, what neighbours offer, posts, coupons. */
import { distanceBetween } from '../../src/utils/format'
import type { Post, ServicePost } from '../community/tables'
import type { Product } from '../products/tables'
import { type Found, searchAmong } from '../shops/search'
import type { Shop } from '../shops/tables'
import type { Asker } from './asker'
import { chooseProducts, chooseShops, type Condition } from './choose'
import { likeness, sharedWord } from './names'
import { hasCondition, type Search, subjectIn } from './sentence'
import type { Offer } from './suggestions'
import type { Thing } from './understand'
import type { Kind } from './vocabulary'

export interface Finding {
  shops: readonly Shop[]
  products: Product[]
  services: ServicePost[]
  posts: Post[]
  offers: Offer[]
  /** A word of the question that the records know, when it names no kind. */
  word?: string
  /** What was looked for in the records. */
  words: string[]
  dropped: Condition[]
}

const FEW = 3

export function find(asker: Asker, search: Search, seen: Thing[]): Finding {
  const { store, town } = asker
  const { kind, among } = search
  // A name says more than what a shop tells of itself.
  const word = kind?.found.length ? undefined
    : sharedWord(search.text, [...town.products, ...town.shops].map(({ name }) => name)) ?? sharedWord(search.text, town.shops.flatMap(({ profileTags }) => profileTags))
      ?? toldOf(asker, search)
  const words = word ? [word] : kind?.found ?? []
  const finding: Finding = { shops: [], products: [], services: [], posts: [], offers: [], word, words, dropped: [] }
  const fresh = <Row extends { id: number }>(list: Thing['list'], rows: Row[]) =>
    rows.filter(({ id }) => !seen.some(thing => thing.list === list && thing.id === id)).slice(0, FEW)

  if (among === 'posts') return { ...finding, posts: fresh('posts', findPosts(asker, search)) }
  const shops = matches(searchAmong(store, 'shop', town.shops, words.length ? [words] : []), word ? undefined : kind)
  if (among === 'offers') return { ...finding, offers: fresh('coupons', findOffers(asker, search, words.length || kind ? shops : undefined)) }

  const services = fresh('services', findServices(asker, search))
  if (words.length || kind || hasCondition(search)) {
    const products = words.length ? matches(searchAmong(store, 'product', town.products, [words])) : bestsellers(town.products)
    const bought = !asksForPlace(search) && (word ? search.wantsPrice || products[0]?.row.type === 1 : kind?.verb === '买')
    if (products.length && bought) {
      const { rows, dropped } = chooseProducts(asker, search, products, seen)
      return { ...finding, products: rows, dropped }
    }
    const { rows, dropped } = chooseShops(asker, search, shops, seen)
    // A neighbour is better than a shop in another district.
    if (!services.length || !dropped.includes('district')) return { ...finding, shops: rows, services, dropped }
  }
  return { ...finding, services, posts: services.length ? [] : fresh('posts', findPosts(asker, search, true)) }
}

/** What is asked for, in the words in which a shop tells of it. */
function toldOf({ town }: Asker, search: Search): string | undefined {
  const subject = subjectIn(search.text, search)
  return subject.length > 1 && town.shops.some(({ intro }) => intro.includes(subject)) ? subject : undefined
}

/** "书店几点关" and "24小时便利店" are about the shop, not about its goods. */
const asksForPlace = ({ text, open, amenities }: Search) => /店|超市|在哪|几点|怎么走|电话|地址/.test(text) || open !== undefined || amenities.length > 0

/** One product of every retail shop. */
const bestsellers = (products: readonly Product[]): Found<Product>[] =>
  [...new Map(products.filter(({ onSale, type }) => onSale && type === 1).sort((a, b) => a.sales - b.sales).map(product => [product.shopId, product])).values()]
    .map(row => ({ row, weight: 1 }))

/** What answers less than half as well as the best is left out. */
function matches<Row extends Shop | Product>(found: Found<Row>[], kind?: Kind): Found<Row>[] {
  const categories: number[] | undefined = kind?.categories
  const fitting = found.filter(({ row }) => !categories || !('categoryId' in row) || categories.includes(row.categoryId))
  return fitting.filter(({ weight }) => weight * 2 >= fitting[0].weight)
}

/** What can be claimed, of these shops or of all. Who asks for red packets gets no coupons. */
function findOffers({ offers }: Asker, { text }: Search, shops?: Found<Shop>[]): Offer[] {
  const ids = shops && new Set(shops.map(({ row }) => row.id))
  const cash = text.includes('红包') && !text.includes('券')
  return offers.filter(offer => (!ids || ids.has(offer.business_id ?? 0)) && (!cash || offer.is_redpacket))
}

function findServices({ town, place }: Asker, { kind, text }: Search): ServicePost[] {
  const word = kind ? undefined : sharedWord(text, town.services.flatMap(({ title, tags }) => [title, ...tags]))
  const words = word ? [word] : kind?.neighbours ?? []
  const found = town.services.filter(({ title, categoryName, tags }) => words.some(known => `${title},${categoryName},${tags}`.includes(known)))
  const fit = (service: ServicePost) => likeness(text, service.title + service.description)
  return found.sort((a, b) => fit(b) - fit(a) || (place ? distanceBetween(place, a) - distanceBetween(place, b) : 0))
}

const postTypes: Record<NonNullable<Search['posts']>, Post['type'][]> = { jobs: [3], seekers: [4], secondhand: [6], news: [1, 2, 5] }

/** The newest first; a word that the posts know chooses among them. */
function findPosts({ town }: Asker, { posts: kind = 'news', text }: Search, onlyByWord = false): Post[] {
  const posts = town.posts.filter(({ type }) => postTypes[kind].includes(type))
  const word = sharedWord(text, posts.flatMap(({ title, tags }) => [title, ...tags]))
  if (!word && onlyByWord) return []
  return posts
    .filter(({ title, tags, content }) => !word || `${title},${tags},${content}`.includes(word))
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
}
