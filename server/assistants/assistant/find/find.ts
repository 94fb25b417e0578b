/** Looks in the town's records for what was asked: shops and goods, what neighbours offer, posts, coupons. */
import { distanceBetween } from '../../../../src/shared/format'
import type { Product } from '../../../catalog/products/tables'
import { type Found, searchAmong } from '../../../catalog/shops/search'
import type { Shop } from '../../../catalog/shops/tables'
import type { Post, ServicePost } from '../../../messaging/community/tables'
import { isBroad, isParticular, isWork, type Need, needOf, needs } from '../../../tools/hearing/needs'
import { isRare } from '../../../tools/hearing/words'
import type { Asker } from '../asker'
import { findNotes, thingsIn } from '../community/find-notes'
import { EATEN, type Search, type Thing } from '../hear/search'
import type { Offer } from '../tell/suggestions'
import { chooseProducts, chooseShops, type Condition, isNew, likeliest } from './choose'
import { NOTICE, SECOND_HAND } from './lines'
import { missingFrom } from './missing'
import { goodsIn, IN_MENU, shopsFor } from './shops'
import { type Telling, tellingOf } from './telling'
import { FOOD, shopOf } from './town'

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
  /** Nobody has it, and these speak of this thing. */
  speakOf?: string
  /** The only such post, which they wrote themselves. */
  own?: string
  /** Would have it, and isn't open these days. */
  closed?: Shop
  dropped: Condition[]
  /** What shops tell of it, the nearest first. */
  told?: Telling[]
}

const FEW = 3
/** Nobody comes from so far, in metres. */
export const FAR = 30000

/** "不要烧烤": whoever calls themselves so, and what is called so, isn't there for them. */
function refusedBy({ without, need: wanted }: Search) {
  // Who wants no 油条 still wants breakfast, who wants no 鸡汤 another soup, and a hotpot house has more than beef.
  const kinds = without.flatMap(thing => {
    const need = needOf(thing)
    return need && need !== wanted && !isParticular(need, thing) ? [thing, ...need.found] : []
  })
  const isIn = (words: string[], said: string) => words.some(word => said.includes(word))
  return {
    shop: ({ name, tags, profileTags, categoryId }: Shop) => without.includes(EATEN) && FOOD.includes(categoryId) || isIn(kinds, [name, ...tags, ...profileTags].join()),
    product: ({ name, category }: Product) => isIn([...without, ...kinds], `${name},${category}`),
  }
}

/** Who says "不要火锅" and nothing else wants anything of the kind. */
const WIDER: Partial<Record<Need['verb'], string>> = { 吃: '好吃的', 喝: '喝的' }
const widened = (search: Search): Search =>
  search.need && search.without.includes(search.said ?? '') ? { ...search, need: needs.get(WIDER[search.need.verb] ?? '好店'), said: undefined } : search

export function find(asker: Asker, asked: Search, seen: Thing[]): Finding {
  const search = widened(asked)
  const refused = refusedBy(search)
  const { need, among, said, notices } = search
  const words = need?.found ?? (said ? [said] : [])
  const finding: Finding = { shops: [], products: [], services: [], posts: [], offers: [], dropped: [] }
  const fresh: Fresh = (list, rows) => rows.filter(isNew(seen, list)).slice(0, FEW)
  if (among === 'posts') {
    const { posts, ...noted } = findNotes(asker, search, notices!)
    return { ...finding, ...noted, posts: fresh('posts', posts) }
  }
  const all = shopsFor(asker, search, words).filter(({ row }) => !refused.shop(row))
  if (among === 'offers') return { ...finding, shops: need ? all.map(({ row }) => row) : [], offers: fresh('coupons', findOffers(asker, search, need && all)) }
  const shops = likeliest(asker, search, all)
  const told = tellingOf(asker, search, shops.map(({ row }) => row))
  const goods = goodsIn(asker, search, told).filter(({ row }) => shopOf(asker.town, row.shopId)!.open && !refused.product(row))
  if (goods.length) {
    const { rows, dropped } = chooseProducts(asker, search, goods, seen)
    return { ...finding, products: rows, dropped }
  }
  const shares = new Map(told.toReversed().map(({ shop, share }) => [shop, share]))
  // "附近有什么好吃的" shares a word with any line by chance.
  const weighed = shops.map(({ row }) => ({ row, weight: need && isBroad(need) ? 0 : shares.get(row) ?? 0 }))
  return { ...finding, told: told.filter(({ product }) => !product || !refused.product(product)), ...findHelp(asker, search, weighed, seen, fresh) }
}

type Fresh = <Row extends { id: number }>(list: Thing['list'], rows: Row[]) => Row[]

/** Shops and neighbours who may help. Before anybody hears "none", whoever speaks of the thing that they name. */
function findHelp(asker: Asker, search: Search, shops: Found<Shop>[], seen: Thing[], fresh: Fresh): Partial<Finding> {
  const { need, said, asked } = search
  const { rows, dropped } = chooseShops(asker, search, shops, seen)
  const services = fresh('services', servicesWith(asker, [...need?.neighbours ?? [], ...said && isWork(said) ? [said] : []]))
  // A neighbour is better than a shop in another district.
  const own = services.length && dropped.includes('district') ? [] : rows
  if (own.length) return { shops: own, services, dropped, missing: missingFrom(asker, search, own) }
  // "量血压不要钱的是哪天": what nobody sells may stand in a post, and "书包拉链坏了" be work that a neighbour calls otherwise.
  const isBought = need?.verb === '买'
  // Who runs errands to the hospital does so for whatever is missing.
  for (const thing of asker.besides || seen.length || services.length && !need?.instead ? [] : thingsIn(asked.said.about).filter(isRare)) {
    const posts = fresh('posts', postsWith(asker, thing, isBought ? SECOND_HAND : NOTICE))
    const others = isBought ? [] : fresh('services', asker.town.services.filter(({ title, tags }) => `${title},${tags}`.includes(thing)))
    // "收旧书": a shop says so of itself.
    const telling = fresh('shops', searchAmong(asker.store, 'shop', asker.town.shops, [[thing]]).flatMap(({ row, weight }) => row.open && weight >= IN_MENU ? row : []))
    if (posts.length || others.length || telling.length) return { posts, services: others, shops: telling, speakOf: thing }
  }
  return { services, missing: said, closed: shops.find(({ row }) => !row.open)?.row }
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

/** What others than the asker tell of it, the newest first; of what somebody sells the title tells. */
const postsWith = ({ town, member }: Asker, thing: string, kind: Post['type']): Post[] => town.posts
  .filter(({ type, memberId, title, content }) => type === kind && (!memberId || memberId !== member?.id) && (type === SECOND_HAND ? title : title + content).includes(thing))
  .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
