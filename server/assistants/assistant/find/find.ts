/** Looks in the town's records for what was asked: shops and goods, what neighbours offer, posts, coupons. */
import { distanceBetween } from '../../../../src/shared/format'
import type { Product } from '../../../catalog/products/tables'
import { type Found, searchAmong } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import { keptWith } from '../../../core/kept-with'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { isParticular, isWork, type Need, needOf, needs } from '../../../tools/hearing/needs'
import { isNoun, isRare, wordsIn } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { findNotes } from '../community/find-notes'
import { EATEN, type Search, type Thing } from '../hear/search'
import type { Offer } from '../tell/suggestions'
import { chooseProducts, chooseShops, type Condition, isNew, likeliest } from './choose'
import { JOB } from './lines'
import { missingFrom } from './missing'
import { goodsFor, IN_MENU, shopsFor } from './shops'
import { FOOD, productsOf, productsWithout, type Town } from './town'

export interface Finding {
  shops: readonly Shop[]
  products: Product[]
  services: ServicePost[]
  posts: Post[]
  offers: Offer[]
  /** Which of their conditions no post meets: these come closest. */
  unmet?: string
  /** Something that was asked for and that nobody here has on record; empty where it has no name. */
  missing?: string
  /** The only such post, which they wrote themselves. */
  own?: string
  /** Would have it, and isn't open these days. */
  closed?: Shop
  dropped: Condition[]
}

const FEW = 3
const SECOND_HAND = 6
/** Nobody comes from so far, in metres. */
export const FAR = 30000

/** One question looks several times. */
const keep = keptWith<Town>()

const withoutRefused = (asker: Asker, search: Search): Asker =>
  search.without.length ? { ...asker, town: keep(asker.town, [...search.without, search.need?.name].join(), () => townWithout(asker, search)) } : asker

/** "不要烧烤": whoever calls themselves so, and what is called so, isn't there for them. */
function townWithout({ store, town }: Asker, { without, need: wanted }: Search): Town {
  // Who wants no 油条 still wants breakfast, who wants no 鸡汤 another soup, and a hotpot house has more than beef.
  const kinds = without.flatMap(thing => {
    const need = needOf(thing)
    return need && need !== wanted && !isParticular(need, thing) ? [thing, ...need.found] : []
  })
  const isIn = (words: string[], said: string) => words.some(word => said.includes(word))
  const isRefused = ({ name, tags, profileTags, categoryId }: Shop) => without.includes(EATEN) && FOOD.includes(categoryId) || isIn(kinds, [name, ...tags, ...profileTags].join())
  // Mostly they refuse a thing, and no shop: what is known of a city's shops then holds for these.
  const refusing = new Set(town.shops.filter(isRefused).map(({ id }) => id))
  const shops = refusing.size ? town.shops.filter(({ id }) => !refusing.has(id)) : town.shops
  // A city has too many products to read each: the index of words knows which have these anywhere.
  const words = [...without, ...kinds]
  const refused = searchAmong(store, 'product', town.products, [words]).map(({ row }) => row).filter(({ name, category }) => isIn(words, name) || isIn(words, category))
  return { ...town, shops, products: productsWithout(town.products, new Set([...refused, ...[...refusing].flatMap(id => productsOf(town, id))])) }
}

/** Who says "不要火锅" and nothing else wants anything of the kind. */
const WIDER: Partial<Record<Need['verb'], string>> = { 吃: '好吃的', 喝: '喝的' }
const widened = (search: Search): Search =>
  search.need && search.without.includes(search.said ?? '') ? { ...search, need: needs.get(WIDER[search.need.verb] ?? '好店'), said: undefined } : search

export function find(someone: Asker, asked: Search, seen: Thing[]): Finding {
  const search = widened(asked)
  const asker = withoutRefused(someone, search)
  const { need, among, said, notices } = search
  const words = need?.found ?? (said ? [said] : [])
  const finding: Finding = { shops: [], products: [], services: [], posts: [], offers: [], dropped: [] }
  const fresh: Fresh = (list, rows) => rows.filter(isNew(seen, list)).slice(0, FEW)
  if (among === 'posts') {
    const { posts, ...noted } = findNotes(asker, search, notices!)
    return { ...finding, ...noted, posts: fresh('posts', posts) }
  }
  const all = shopsFor(asker, search, words)
  if (among === 'offers') return { ...finding, shops: need ? all.map(({ row }) => row) : [], offers: fresh('coupons', findOffers(asker, search, need && all)) }
  const shops = likeliest(asker, search, all)
  const closed = new Set(asker.town.shops.filter(({ open }) => !open).map(({ id }) => id))
  const products = goodsFor(asker, search, shops).filter(({ row }) => !closed.has(row.shopId))
  if (!products.length) return { ...finding, ...findHelp(asker, search, shops, seen, fresh) }
  const { rows, dropped } = chooseProducts(asker, search, products, seen)
  return { ...finding, products: rows, dropped }
}

type Fresh = <Row extends { id: number }>(list: Thing['list'], rows: Row[]) => Row[]

/** Shops and neighbours who may help, or what the community knows of it. */
function findHelp(asker: Asker, search: Search, shops: Found<Shop>[], seen: Thing[], fresh: Fresh): Partial<Finding> {
  const { need, said } = search
  const services = fresh('services', servicesWith(asker, [...need?.neighbours ?? [], ...said && isWork(said) ? [said] : []]))
  const { rows, dropped } = chooseShops(asker, search, shops, seen)
  // A neighbour is better than a shop in another district.
  const own = services.length && dropped.includes('district') ? [] : rows
  // "量血压不要钱的是哪天": what nobody sells may stand in a post.
  const told = own.length ? [] : postsLike(asker, search)
  if (told.length) return { posts: fresh('posts', told) }
  if (own.length || services.length) return { shops: own, services, dropped, posts: findByWord(asker, need?.told ?? []).slice(0, 1), missing: missingFrom(asker, search, own) }
  // A neighbour may sell what no shop has.
  const used = need?.verb === '买' && said ? findByWord(asker, [said], SECOND_HAND) : []
  return { posts: fresh('posts', used), missing: said, closed: shops.find(({ row, weight }) => !row.open && weight >= IN_MENU)?.row }
}

/** What can be claimed, of these shops or of all. Who asks for red packets alone wants no coupons. */
function findOffers({ offers }: Asker, { asked: { text } }: Search, shops?: Found<Shop>[]): Offer[] {
  const isPackets = /红包/.test(text) && !/券|优惠/.test(text)
  return offers.filter(offer => (!isPackets || offer.discount_type === 5) && (!shops || shops.some(({ row }) => row.id === offer.business_id)))
}

/** Who is named by the very words comes alone; who is near comes before who isn't. */
function servicesWith({ town, place }: Asker, words: string[]): ServicePost[] {
  const having = (textOf: (service: ServicePost) => string) => town.services.filter(service => words.some(known => textOf(service).includes(known)))
  const away = (service: ServicePost) => place ? distanceBetween(place, service) : 0
  const called = having(({ title, tags }) => `${title},${tags}`)
  const found = called.length ? called : having(({ categoryName, description }) => `${categoryName},${description}`)
  const near = found.filter(service => away(service) < FAR)
  return (near.length ? near : found).sort((a, b) => away(a) - away(b))
}

/** They speak of something that few speak of. */
function postsLike({ town, member }: Asker, { asked: { text }, said }: Search): Post[] {
  const things = wordsIn(text).filter(word => word.length > 1 && word !== said && isNoun(word) && isRare(word))
  return town.posts.filter(({ memberId, type, title, content }) => type < JOB && (!memberId || memberId !== member?.id) && things.some(thing => (title + content).includes(thing)))
}

/** What the community tells of it, the newest first. */
function findByWord({ town }: Asker, words: string[], type?: Post['type']): Post[] {
  const textOf = ({ title, content, tags, extra }: Post) => [title, content, tags, extra?.category_name, extra?.company_name].join()
  return town.posts.filter(post => (type ? post.type === type : post.type < 3) && words.some(word => textOf(post).includes(word))).sort((a, b) => b.createdAt.localeCompare(a.createdAt))
}
