/** Words what was found: what fits best and why, a second choice, and openly what could not be had. */
import { described, priced } from '../../../catalog/products/in-words'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import { firstSentence } from '../../../core/text'
import { dayOf } from '../../../core/town-time'
import type { Order } from '../../../tools/hearing/conditions'
import { districtOf } from '../asker'
import { wordsOn } from '../find/choose'
import { linesFor } from '../find/lines'
import { meantOf, menuFor, within } from '../find/menu'
import { isBefore, isOpenAt } from '../find/open'
import { MEALS } from '../find/town'
import type { Search } from '../hear/search'
import type { Answer } from '../reply'
import { besides } from './besides'
import { changeOn } from './facts'
import { offerProducts, tellOffers, tellPosts, tellServices } from './lists'
import { callNeighbour } from './neighbours'
import { findNothing } from './nothing'
import { hurried, lacking, type Occasion } from './occasion'
import { factWords, introduced, openWords, shopWords } from './shop-words'
import { askButton, booksAtHome, callShop, claims, offersAt } from './suggestions'

/**
 * Turns a finished search into one answer with chips under it. What was searched for decides the
 * branch: posts and offers go to their own tellers, and otherwise products come before shops,
 * shops before services and services before posts, with findNothing for empty hands. Among shops
 * the first in the list is praised and the second is only a brief alternative, so the order of
 * finding.shops must be settled before this runs. The text is then put together from an apology, a
 * lead, an attraction and one asked-for fact, of which only the lead is sure to say something.
 */
export function recommend(occasion: Occasion): Answer {
  const { finding, search } = occasion
  if (search.among === 'posts') return finding.posts.length ? tellPosts(occasion) : findNothing(occasion)
  if (search.among === 'offers') return finding.offers.length ? tellOffers(occasion) : findNothing(occasion)
  if (finding.products.length) return offerProducts(occasion, apology(occasion))
  if (finding.shops.length) return recommendShops(occasion)
  if (finding.services.length) return tellServices(occasion)
  return finding.posts.length ? tellPosts(occasion) : findNothing(occasion)
}

/**
 * Needs at least one shop, since shops[0] is read without a test; recommend sees to that.
 */
function recommendShops(occasion: Occasion): Answer {
  const { asker, finding, search } = occasion
  const { services: [neighbour], missing } = finding
  const { shops } = finding
  const { words, told } = attraction(occasion, shops[0])
  // The test is against undefined, so a missing of '' counts too: it drops the second choice as
  // well, though the sentence that would quote it stays out.
  const [best, second] = missing === undefined ? shops : shops.slice(0, 1)
  const praise = `${lead(occasion, best)}${words}`
  const notes = besides(best, asker, search, praise)
  const today = changeOn(linesFor(best, asker), dayOf(asker.now))
  // Each piece is a finished sentence or an empty string, so they join without a separator. The
  // notes are made beforehand because the phone sentence is left out when they already hold the
  // number.
  const text = [
    apology(occasion),
    missing ? `没有店家写着有“${missing}”。` : '',
    `${praise}。${shopWords(best, asker, search.open)}。${factOf(best, search)}${today ? `今天不一样，店里写着“${today.text}”。` : ''}`,
    notes,
    second ? `${[`${second.name}也可以`, firstSentence(second.intro), openWords(second, asker.now, search.open ?? 'now')].filter(Boolean).join('，')}。` : '',
    neighbour ? `邻居${neighbour.contactName}也接${[neighbour.title, neighbour.priceText].filter(Boolean).join('，')}。` : '',
    // Only the shop itself can say whether it has what they want.
    (missing !== undefined || finding.dropped.includes('amenities')) && best.phone && !notes.includes(best.phone) ? `${missing === '' ? '有没有你要的，' : ''}先打电话问一声：${best.phone}。` : '',
  ].join('')
  // For type 3 the words of hurried come before even the apology. The shops returned are the whole
  // list, also where the text speaks of one or two.
  return {
    text: (best.type === 3 ? hurried(occasion, best.phone) : '') + text, shops, told, services: neighbour ? [neighbour] : [],
    suggestions: [
      ...offersAt(best, asker).slice(0, 1).map(claims),
      ...best.type === 3 ? booksAtHome(menuFor(best, asker, search)) : [],
      ...neighbour ? callNeighbour(neighbour) : [],
      ...best.type === 3 || !second ? callShop(best) : [],
      ...second && search.order !== 'cheap' ? [askButton('便宜一点的')] : [],
      second ? askButton('换一家') : askButton(best.reviewCount ? '评价怎么样' : '多少钱'),
    ],
  }
}

/** What was asked about it, when the rest doesn't tell. */
function factOf(shop: Shop, { fact, order, open }: Search): string {
  // A fact they asked for wins over the order. With neither it becomes 'about', which has no entry
  // in factWords, so nothing is added.
  const asked = fact ?? (order === 'rated' ? 'reviews' : 'about')
  // Hours are skipped when a time was wished for, because shopWords has already spoken of that
  // time.
  const words = asked in factWords && !(asked === 'hours' && open) ? factWords[asked as keyof typeof factWords](shop) : ''
  // The && keeps a lone “。” from being written when there are no words.
  return words && `${words}。`
}

/**
 * The most products that one sentence lists with their prices.
 */
const FEW = 3

/** What speaks for the shop: its prices when they speak of money, the dish that was looked for, or the shop's own line. */
function attraction({ asker, search, finding: { missing, told: all = [] } }: Occasion, shop: Shop): { words: string; told?: Product } {
  const { said = '', budget, order, fact } = search
  // An entry may lack its shop or its product; only those with this shop's id and a product
  // remain, in the order they were found.
  const nearest = all.flatMap(({ shop: { id } = {}, product }) => id === shop.id && product ? product : []).slice(0, FEW)
  // Who does some work says what comes closest to it.
  if (shop.type !== 4 && !budget && !order && missing === undefined && nearest.length) return { words: `：${nearest.map(priced).join('、')}` }
  // Once something is missing the menu isn't asked, and the empty list lets the code fall through
  // to the shop's own line.
  const { products, isNamed } = missing === undefined ? meantOf(shop, asker, search) : { products: [], isNamed: false }
  if ((fact === 'price' || budget || order === 'cheap') && products.length) {
    const affordable = within(products, budget)
    // With prices of 30, 18 and 25 and a budget of 15 nothing is affordable, so they are told as
    // 18, 25, 30 rather than not at all. toSorted makes a copy, which leaves the order of products
    // alone for the code below.
    const told = order === 'cheap' || !affordable.length ? products.toSorted((a, b) => a.price - b.price) : affordable
    // A single product is handed back only when they named it and it is the only one told; among
    // several none stands for the answer.
    return { words: `：${told.slice(0, FEW).map(priced).join('、')}`, told: isNamed && told.length === 1 ? told[0] : undefined }
  }
  // Words that are part of the shop's name mean the shop and not a dish. An empty said is
  // contained in any name, so that case is decided by whether they wanted something left out.
  const isDish = isNamed && (said ? !shop.name.includes(said) : search.without.length > 0)
  return isDish ? { words: `，${described(products[0])}`, told: products[0] } : { words: introduced(shop) }
}

/** Says first which wish could not be met. */
function apology({ asker, search, finding: { dropped, shops, products, speakOf } }: Occasion): string {
  if (speakOf) return `本地还没有登记${lacking(search)}，说到“${speakOf}”的有这家：`
  // When products were found instead of shops, the shop of the first product stands in as the best
  // one.
  const [best] = shops.length ? shops : asker.town.shops.filter(({ id }) => id === products.at(0)?.shopId)
  // A wished time or order, or a single shop, skips this sentence: the sorting by opening time
  // that it announces is for a plain list.
  if (!search.open && !search.order && shops.length > 1 && !shops.some(shop => isOpenAt(shop, asker.now))) return '这会儿都关着门，我按开门早晚排。'
  // The whole table of sentences is built for each dropped wish before one is picked by its key.
  // So each template must bear being worked out when its own wish wasn't set, as `?? 0` does for
  // the budget, and best must exist whenever something was dropped.
  return dropped.map(condition => ({
    district: `${asker.district}这边暂时没有，${districtOf(best) || '别处'}有。`,
    amenities: `这类店都没写明${search.amenities.filter(amenity => !wordsOn(best, asker, amenity)).map(({ name }) => name).join('、')}。`,
    budget: search.least ? `${search.least}元到${search.budget}元的没有，先看最接近的。` : `${best.categoryId === MEALS ? '人均' : ''}${Math.round(search.budget ?? 0)}元以内的没找到，先看最便宜的。`,
    open: !best.hours ? '' : `${search.open === 'now' || !search.open ? '这会儿' : search.open.name}都${isBefore(best, asker.now, search.open) ? '还没开门' : '关门了'}。`,
    score: `没有到${search.score}分的，先看分最高的。`,
    away: '那么近的没有，先看最近的。',
  })[condition]).join('')
}

/**
 * Typed by Order, so a new order without its phrase here doesn't compile. Only the rated one has a
 * way out: a shop without a score gets the plain lead.
 */
const leads: Record<Order, (shop: Shop) => string> = {
  cheap: ({ name }) => `最省钱的是${name}`,
  dear: ({ name }) => `档次高一点的是${name}`,
  near: ({ name }) => `离你最近的是${name}`,
  rated: ({ name, score }) => score ? `街坊打分最高的是${name}，${score}分` : `可以去${name}`,
  sold: ({ name }) => `最近卖得最多的是${name}`,
  new: ({ name }) => `最近新来的是${name}`,
  early: ({ name }) => `开门最早的是${name}`,
  late: ({ name }) => `关门最晚的是${name}`,
}

/**
 * The first test that holds decides: a met wish for amenities comes before the order, and the
 * order before "one more".
 */
function lead(occasion: Occasion, shop: Shop): string {
  const { asker, search: { order, amenities }, finding: { shops, dropped }, more } = occasion
  const { name } = shop
  // The Set quotes a wording once even if two amenities led to the same words on the shop.
  if (amenities.length && !dropped.includes('amenities')) return `${name}写着${[...new Set(amenities.map(amenity => `“${wordsOn(shop, asker, amenity)}”`))].join('')}`
  // With one shop there is nothing to compare, so no "cheapest" or "nearest" is claimed.
  if (order && shops.length === 1) return `目前就${name}这一家`
  // Nearest can only be said when the asker's place is known; without it the plainer leads below
  // are used.
  if (order && (order !== 'near' || asker.place)) return leads[order](shop)
  if (more) return `还有${name}`
  return shop.type === 3 ? `可以找${name}` : `可以去${name}`
}
