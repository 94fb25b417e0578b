/** Looks in the town's records for what was asked: shops and goods, what neighbours offer, posts, coupons. */
import { couponLine } from '../../../../src/shared/coupon'
import { distanceBetween } from '../../../../src/shared/format'
import type { Product } from '../../../catalog/products/tables'
import type { Found } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { isParticular, isWork, type Need, needOf, needs } from '../../../tools/hearing/needs'
import type { Asker } from '../asker'
import { findNotes, likenessTo, pairsOf } from '../community/find-notes'
import { EATEN, type Search, type Thing } from '../hear/search'
import type { Offer } from '../tell/suggestions'
import { chooseProducts, chooseShops, type Condition } from './choose'
import { missingFrom } from './missing'
import { FOOD, goodsFor, IN_MENU, shopsFor } from './shops'
import { productsOf } from './town'

export interface Finding {
  shops: readonly Shop[]
  products: Product[]
  services: ServicePost[]
  posts: Post[]
  offers: Offer[]
  /** Which of their conditions no post meets: these come closest. */
  unmet?: string
  /** What was looked for in the records. */
  words: string[]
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

/** "不要烧烤": whoever calls themselves so, and what is called so, isn't there for them. */
function withoutRefused(asker: Asker, { without, need: wanted }: Search): Asker {
  if (!without.length) return asker
  // Who wants no 油条 still wants breakfast, who wants no 鸡汤 another soup, and a hotpot house has more than beef.
  const kinds = without.flatMap(thing => {
    const need = needOf(thing)
    return need && need !== wanted && !isParticular(need, thing) ? [thing, ...need.found] : []
  })
  const isIn = (words: string[], said: string) => words.some(word => said.includes(word))
  const isFree = ({ name, category }: Product) => !isIn([...without, ...kinds], `${name},${category}`)
  // "除了热干面还有什么面" may be eaten at 樟树下热干面.
  const hasOthers = ({ id }: Shop) => wanted && without.some(thing => needOf(thing) === wanted)
    && productsOf(asker.town, id).some(product => isFree(product) && isIn(wanted.found, product.name))
  const isRefused = (shop: Shop) => without.includes(EATEN) && FOOD.includes(shop.categoryId)
    || [shop.name, ...shop.tags, ...shop.profileTags].some(said => isIn(kinds, said))
    || isIn(without, shop.name) && !hasOthers(shop)
  const shops = asker.town.shops.filter(shop => !isRefused(shop))
  const ids = new Set(shops.map(({ id }) => id))
  return { ...asker, town: { ...asker.town, shops, products: asker.town.products.filter(product => ids.has(product.shopId) && isFree(product)) } }
}

/** Where only that would have been there, the next best is anything of the kind. */
const WIDER: Partial<Record<Need['verb'], string>> = { 吃: '好吃的', 喝: '喝的' }

export function find(someone: Asker, search: Search, seen: Thing[]): Finding {
  const asker = withoutRefused(someone, search)
  const finding = findIn(asker, search, seen)
  const wider = needs.get(WIDER[search.need?.verb ?? '找'] ?? '')
  const isEmpty = ![finding.shops, finding.products, finding.services, finding.posts].some(({ length }) => length)
  return search.without.length && isEmpty && wider && wider !== search.need ? findIn(asker, { ...search, need: wider, said: undefined }, seen) : finding
}

function findIn(asker: Asker, search: Search, seen: Thing[]): Finding {
  const { need, among, said } = search
  const words = need?.found ?? (said ? [said] : [])
  const finding: Finding = { shops: [], products: [], services: [], posts: [], offers: [], words, dropped: [] }
  const fresh: Fresh = (list, rows) => rows.filter(({ id }) => !seen.some(thing => thing.list === list && thing.id === id)).slice(0, FEW)
  if (among === 'posts') {
    const { posts, ...noted } = findNotes(asker, search, search.notices!)
    return { ...finding, ...noted, posts: fresh('posts', posts) }
  }

  const shops = shopsFor(asker, search, words)
  if (among === 'offers') return { ...finding, shops: need ? shops.map(({ row }) => row) : [], offers: fresh('coupons', findOffers(asker, search, need && (words.length || need.categories) ? shops : undefined)) }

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
  const services = fresh('services', servicesWith(asker, [...need?.neighbours ?? [], ...said && isWork(said) ? [said] : []], search))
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
  const missing = missingFrom(asker, search, own)
  // A florist needn't be asked for moon cakes, though both are presents.
  if (missing && need?.verb === '买' && !need.any.some(word => /[店场]$/.test(word))) return { missing }
  return { shops: own, services, dropped, posts: toldOf(asker, search, dropped), missing }
}

/** What no shop writes of itself, somebody in the community may have told. */
function toldOf(asker: Asker, { need, said, amenities }: Search, dropped: Condition[]): Post[] {
  const about = need?.told.length ? findByWord(asker, need.told) : []
  if (about.length || !dropped.includes('amenities') || !said) return about.slice(0, 1)
  const words = amenities.flatMap(({ found }) => found)
  return findByWord(asker, [said, ...need?.found ?? []]).filter(post => words.some(word => postText(post).includes(word))).slice(0, 1)
}

/** What can be claimed, of these shops or of all; who asks for one kind of it gets no other, where there is some. */
function findOffers({ offers }: Asker, { asides: { offerKind: kind } }: Search, shops?: Found<Shop>[]): Offer[] {
  const ids = shops && new Set(shops.map(({ row }) => row.id))
  const there = offers.filter(offer => !ids || ids.has(offer.business_id ?? 0))
  const ofKind = there.filter(offer => kind === '红包' ? offer.is_redpacket : kind && couponLine(offer).includes(kind))
  return ofKind.length ? ofKind : there
}

/** Who is named by the very words comes alone; who is near comes before who isn't. */
function servicesWith({ town, place }: Asker, words: string[], { asked: { text }, need, said }: Search): ServicePost[] {
  const having = (textOf: (service: ServicePost) => string) => town.services.filter(service => words.some(known => textOf(service).includes(known)))
  const away = (service: ServicePost) => place ? distanceBetween(place, service) : 0
  const called = having(({ title, tags }) => `${title},${tags}`)
  const kin = having(({ categoryName, description }) => `${categoryName},${description}`)
  // "想找个家教" is content with whatever is taught near, before who is called so and far away.
  if (said === need?.name && called.length && !called.some(service => away(service) < FAR)) return [...kin.filter(service => away(service) < FAR), ...called]
  const found = called.length ? called : kin
  const pairs = pairsOf(text)
  const fit = (service: ServicePost) => likenessTo(pairs, service.title + service.description)
  const fitting = found.some(fit) ? found.filter(fit) : found
  const near = fitting.filter(service => away(service) < FAR)
  return (near.length ? near : fitting).sort((a, b) => fit(b) - fit(a) || away(a) - away(b))
}

const postText = ({ title, content, tags, extra }: Post) => [title, content, tags, extra?.category_name, extra?.company_name].join()
const newest = (posts: Post[]) => posts.sort((a, b) => b.createdAt.localeCompare(a.createdAt))

const findByWord = ({ town }: Asker, words: string[]) => newest(town.posts.filter(post => post.type < 3 && words.some(word => postText(post).includes(word))))
