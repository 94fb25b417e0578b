/** From a question to its answer, and to what the conversation remembers of it. */
import type { ChatSuggestion } from '../../src/types/chat'
import type { Post, ServicePost } from '../community/tables'
import { LONGEST, plainly } from '../hearing/words'
import type { Product } from '../products/tables'
import type { Shop } from '../shops/tables'
import { inDanger } from './abilities/ability'
import { askBack } from './ask-back'
import type { Asker } from './asker'
import { compare, tellFact, tellGoods, tellNeighbour } from './facts'
import { calledHere, find, type Finding } from './find'
import { abilities, dangerHeard } from './hearing'
import { districtNamed, NEXT_TO, placeNamed, shopLike, shopsNamed } from './names'
import { needOf } from './needs'
import { quoteOn } from './quotes'
import { recommend } from './recommend'
import type { Search } from './sentence'
import { asks, type Offer } from './suggestions'
import { tellPrices } from './sums'
import type { Town } from './town'
import { type Memory, type Thing, understand } from './understand'

/**
 * Turns one question into an answer and updates the conversation that later questions lean on.
 * Danger is looked for first, then whatever names alone can settle; after that `understand`
 * decides between an ability, a question back, a fact or a search. A search runs through
 * `lookFor`, which finds, recommends and remembers what was shown. The conversation object is
 * changed in place, so the caller must pass the same one again for "电话多少" or "武汉呢" to have
 * something to refer to.
 */
export interface Answer {
  text: string
  shops?: readonly Shop[]
  products?: readonly Product[]
  services?: ServicePost[]
  posts?: Post[]
  offers?: Offer[]
  /** The phone shows three of them. */
  suggestions: ChatSuggestion[]
}

export interface Conversation extends Memory {
  turn: number
  /** All that the running search has shown. */
  seen: Thing[]
}

export const newConversation = (): Conversation => ({ turn: 0, shown: [], seen: [] })

const remember = (conversation: Conversation, learned: Partial<Conversation>) => Object.assign(conversation, learned)

/** So little said goes on with what was spoken of. */
const SHORT = 12

export function answer(someone: Asker, question: string, conversation: Conversation): Answer {
  const { town } = someone
  const text = question.slice(0, LONGEST)
  // A copy, so that a place named in this one question does not stick to the caller's asker.
  const asker = { ...someone, ...placeNamed(town, text) }
  conversation.turn++
  // Comes before anything is looked up or understood. Apart from the turn count the conversation
  // stays as it was, and the talk can go on from there afterwards.
  const danger = dangerHeard(text)
  if (danger) return inDanger(danger)

  const names = shopsNamed(town, text)
  // What a fact was last asked of goes before the first thing shown.
  const spokenOf = conversation.focus ?? conversation.shown.at(0)
  const shopSpokenOf = spokenOf && shopOfThing(town, spokenOf)
  const known = answerNames(asker, text, names.map(({ shop }) => shop), conversation, shopSpokenOf)
  if (known) return known

  const [named] = names
  const region = named ? undefined : districtNamed(town, text)
  const isLandmark = NEXT_TO.some(word => text.includes(`${named?.called}${word}`))
  // The name is cut out so that its characters are not read as wishes. A shop that only serves as
  // a landmark, its name followed by a word from `NEXT_TO`, is not handed on as the shop that is
  // asked about.
  const meaning = understand(text.replace(named?.called ?? region?.called ?? '', named ? '' : ' '), conversation, isLandmark ? undefined : named?.shop.id)
  // Cleared by any other meaning, or a later question would be taken to go on with an ability long
  // left behind.
  remember(conversation, { ability: meaning.is === 'ability' ? meaning.name : undefined })
  // "要是用那个券呢" asks for the shop that was spoken of.
  if (meaning.is === 'ability') return abilities[meaning.name].answer(asker, shopSpokenOf && /那个|这个|那家|这家|他家/.test(text) ? `${text} ${shopSpokenOf.name}` : text)
  // "多大可以去", "有wifi吗" are asked of what was spoken of, though its record says nothing of that.
  const ofThat = () => spokenOf && text.length <= SHORT && !meaning.search.need && !/附近|哪/.test(text) && tellFact(asker, { fact: 'detail', of: spokenOf, search: meaning.search })
  // With a reason in `why` the question goes straight back to him. Without one, the record of what
  // was spoken of is tried, then something in town called by these words, which is searched as
  // `said` with no need; only then is he asked back.
  if (meaning.is === 'unclear') {
    const told = meaning.why ? undefined : ofThat()
    const called = told || meaning.why ? undefined : calledHere(asker, plainly(text))
    return told || (called ? lookFor(asker, { ...meaning.search, need: undefined, said: called }, false, conversation) : askBack(meaning))
  }
  if (meaning.is === 'fact') {
    remember(conversation, { focus: meaning.of, fact: meaning.fact })
    // The thing is remembered by its id alone and may be gone from the town by now; `tellFact`
    // then gives nothing.
    return tellFact(asker, meaning) ?? { text: '这一条刚刚撤下了，换一家看看？', suggestions: [asks('附近有什么好吃的')] }
  }

  // After talk of one shop, "有蛋糕吗" and "能洗澡不" ask that shop first.
  const there = shopSpokenOf && !meaning.more && answeredThere(asker, shopSpokenOf, text, meaning.search, Boolean(conversation.focus))
  if (there) return there
  // "武汉呢" asks the same of another place.
  const again = region && text.length <= region.called.length + 1 ? conversation.search : undefined
  // "武汉呢" is 3 characters and 武汉 is 2, so 3 <= 2 + 1 and the former search is taken again, with
  // the new district. Its old order is not carried over: order comes from this question, or is
  // `near` when the asker has a `from`.
  const search = { ...again ?? meaning.search, order: meaning.search.order ?? (asker.from ? 'near' as const : undefined), district: region?.district ?? meaning.search.district }
  const found = lookFor(asker, search, meaning.more, conversation)
  return isEmpty(found) && !meaning.more && ofThat() || found
}

/** What needs no more than the names in a question: shops side by side, prices, a neighbour who is called by his name. */
function answerNames(asker: Asker, text: string, named: Shop[], conversation: Conversation, before?: Shop): Answer | undefined {
  const { town } = asker
  // Only 便宜 sorts by average spend; otherwise the comparison is always 0 and the shops keep the
  // order they were named in. `toSorted` leaves the list of names untouched.
  const compared = comparedIn(text, named, before)?.toSorted((a, b) => text.includes('便宜') ? (a.averageSpend ?? 0) - (b.averageSpend ?? 0) : 0)
  if (compared) {
    remember(conversation, { shown: thingsOf('shops', compared) })
    return compare(compared, asker)
  }
  const meant = named.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [asks(meant.name)] }

  // Prices may refer to products shown before, so these are looked up again by id; any that have
  // gone drop out.
  const prices = tellPrices(asker, text, conversation.shown.flatMap(({ list, id }) => list === 'products' ? town.products.find(product => product.id === id) ?? [] : []))
  if (prices) {
    remember(conversation, { shown: thingsOf('products', prices.products) })
    return prices
  }
  // A contact name of one character would turn up inside ordinary words, and one that `needOf`
  // recognises is more likely a wish than a person. Both are passed over.
  const services = named.length ? [] : town.services.filter(({ contactName }) => contactName.length > 1 && text.includes(contactName) && !needOf(contactName))
  return services.length ? tellNeighbour(services) : undefined
}

function answeredThere(asker: Asker, shop: Shop, text: string, search: Search, isFocus: boolean): Answer | undefined {
  if (isFocus && /^有/.test(text)) return tellGoods(asker, shop.id, search)
  // Only a short question that `understand` left whole, and on which the shop's own record has a
  // quote, is answered from that shop. Otherwise undefined lets the general search run.
  return text.length <= SHORT && search.text === plainly(text) && !/附近|哪|推荐/.test(text) && quoteOn(shop, asker.town, text, search.said ? [search.said] : search.details) ? tellFact(asker, { fact: 'detail', of: { list: 'shops', id: shop.id }, search }) : undefined
}

function shopOfThing({ shops, products }: Town, { list, id }: Thing): Shop | undefined {
  // A product leads to the shop that sells it. Services, posts and coupons have no shop here, so
  // the result is undefined.
  const shopId = list === 'shops' ? id : list === 'products' ? products.find(product => product.id === id)?.shopId : undefined
  return shops.find(shop => shop.id === shopId)
}

/** "安家茶和慢桥哪个好" names two shops, "和安家茶比呢" one beside the shop that was spoken of. */
function comparedIn(text: string, named: Shop[], before?: Shop): Shop[] | undefined {
  if (named.length > 1) return named
  // A shop is not set beside itself when it is named again.
  return named.length && before && before !== named[0] && /比|哪[个家]/.test(text) ? [before, ...named] : undefined
}

const isEmpty = ({ shops, products, services, posts, offers }: Answer) => ![shops, products, services, posts, offers].some(rows => rows?.length)

/**
 * Runs a search and remembers it only if it showed something. For `more`, everything already seen
 * is left out and the new rows are added to it; a fresh search starts that list anew.
 */
function lookFor(asker: Asker, search: Search, more: boolean, conversation: Conversation): Answer {
  const there = { ...asker, district: search.district ?? asker.district }
  const finding = find(there, search, more ? conversation.seen : [])
  // Only when the same need is now asked for cheaper, and was not already sorted so. It returns
  // before anything is remembered, so the earlier search and its cards still hold.
  const cheapest = search.order === 'cheap' && !more && search.need === conversation.search?.need && conversation.search?.order !== 'cheap' && nothingCheaper(finding, conversation.shown[0], asker.town)
  if (cheapest) return { text: `没有更便宜的了，${cheapest}已经是最省的。`, suggestions: [asks('有优惠吗'), asks('附近有什么好吃的')] }
  const found = recommend({ asker: there, search, finding, more, turn: conversation.turn })
  // What led nowhere is forgotten: the talk goes on where it was.
  if (isEmpty(found)) return found
  const { offers, shops, products, services, posts } = found
  const cards = [thingsOf('products', products), thingsOf('shops', shops), thingsOf('services', services), thingsOf('posts', posts)]
  // The first list with rows becomes `shown`, products before shops. If only coupons were found,
  // the former cards stay. Clearing `focus` makes the first new card the thing spoken of.
  remember(conversation, {
    search,
    shown: cards.find(({ length }) => length) ?? conversation.shown,
    seen: [...more ? conversation.seen : [], ...cards.flat(), ...thingsOf('coupons', offers)],
    focus: undefined,
    fact: undefined,
  })
  return found
}

/** The name of what was shown first, when all that was found costs as much. */
function nothingCheaper({ shops, products }: Finding, shown: Thing | undefined, town: Town): string | undefined {
  const isShown = ({ id }: { id: number }) => id === shown?.id
  if (shown?.list === 'products') {
    const before = town.products.find(isShown)
    // An equal price is not cheaper: with 1200 shown and 1200 and 1500 found, the name comes back.
    // If nothing was found it comes back too.
    return before && !products.some(({ price }) => price < before.price) ? before.name : undefined
  }
  const before = shown?.list === 'shops' ? town.shops.find(isShown) : undefined
  // A shop without an average counts as Infinity and cannot pass for cheaper; if the shown shop
  // has none, nothing is claimed.
  return before?.averageSpend && !shops.some(({ averageSpend = Infinity }) => averageSpend < before.averageSpend!) ? before.name : undefined
}

const thingsOf = (list: Thing['list'], rows: readonly { id: number }[] = []): Thing[] => rows.map(({ id }) => ({ list, id }))
