/** From a question to its answer, and to what the conversation remembers of it. */
import type { ChatSuggestion } from '../../src/types/chat'
import type { Post, ServicePost } from '../community/tables'
import { dangerIn } from '../hearing/danger'
import type { Product } from '../products/tables'
import type { Shop } from '../shops/tables'
import { inDanger } from './abilities/ability'
import { askBack } from './ask-back'
import type { Asker } from './asker'
import { compare, tellFact, tellGoods } from './facts'
import { find } from './find'
import { abilities } from './hearing'
import { districtNamed, shopLike, shopsNamed } from './names'
import { recommend } from './recommend'
import { isBare, type Search } from './sentence'
import { asks, type Offer } from './suggestions'
import { type Memory, type Thing, understand } from './understand'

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

/** Nobody asks more in one sentence. */
const LONGEST = 200
/** So little said goes on with what was spoken of. */
const SHORT = 10

export function answer(asker: Asker, question: string, conversation: Conversation): Answer {
  const { town } = asker
  const text = question.slice(0, LONGEST)
  conversation.turn++
  const danger = dangerIn(text)
  if (danger) return inDanger(danger)

  const names = shopsNamed(town, text)
  const spokenOf = conversation.focus ?? conversation.shown.at(0)
  const shopSpokenOf = spokenOf?.list === 'shops' ? town.shops.find(({ id }) => id === spokenOf.id) : undefined
  const compared = comparedIn(text, names.map(({ shop }) => shop), shopSpokenOf)
  if (compared) {
    remember(conversation, { shown: thingsOf('shops', compared) })
    return compare(compared, asker)
  }

  const meant = names.length ? undefined : shopLike(town, text.trim())
  if (meant) return { text: `没找到“${text.trim()}”，是不是想找${meant.name}？`, shops: [meant], suggestions: [asks(meant.name)] }

  const [named] = names
  const region = named ? undefined : districtNamed(town, text)
  const isLandmark = ['附近', '旁边', '周边', '门口', '对面', '楼下', '隔壁'].some(word => text.includes(`${named?.called}${word}`))
  const meaning = understand(text.replace(named?.called ?? region?.called ?? '', ' '), conversation, isLandmark ? undefined : named?.shop.id)
  if (meaning.is === 'ability') return abilities[meaning.name].answer(asker, text)
  // "多大可以去", "有wifi吗" are asked of what was spoken of, though its record says nothing of that.
  const ofThat = () => spokenOf && isBare(meaning.search) && !/附近|哪/.test(text) && tellFact(asker, { fact: 'amenity', of: spokenOf, search: meaning.search })
  if (meaning.is === 'unclear') return !meaning.why && text.length <= SHORT && /[吗么]$|多|几|什么|怎么|能|可以/.test(text) && ofThat() || askBack(meaning)
  if (meaning.is === 'fact') {
    remember(conversation, { focus: meaning.of, fact: meaning.fact })
    return tellFact(asker, meaning) ?? { text: '这一条刚刚撤下了，换一家看看？', suggestions: [asks('附近有什么好吃的')] }
  }

  // After talk of one shop, "有蛋糕吗" asks that shop first.
  const there = conversation.focus && shopSpokenOf && /^有/.test(text) ? tellGoods(asker, shopSpokenOf.id, meaning.search) : undefined
  // "武汉呢" asks the same of another place.
  const again = region && text.length <= region.called.length + 1 ? conversation.search : undefined
  const search = { ...again ?? meaning.search, district: region?.district ?? meaning.search.district }
  const found = there ?? lookFor(asker, search, meaning.more, conversation)
  return isEmpty(found) && !meaning.more && /(有|能|可以|让|还).*[吗么]$/.test(text) && ofThat() || found
}

/** "安家茶和慢桥哪个好" names two shops, "和安家茶比呢" one beside the shop that was spoken of. */
function comparedIn(text: string, named: Shop[], before?: Shop): Shop[] | undefined {
  if (named.length > 1) return named
  return named.length && before && before !== named[0] && /比|哪[个家]/.test(text) ? [before, ...named] : undefined
}

const isEmpty = ({ shops, products, services, posts, offers }: Answer) => ![shops, products, services, posts, offers].some(rows => rows?.length)

function lookFor(asker: Asker, search: Search, more: boolean, conversation: Conversation): Answer {
  const there = { ...asker, district: search.district ?? asker.district }
  const finding = find(there, search, more ? conversation.seen : [])
  const found = recommend({ asker: there, search, finding, more, turn: conversation.turn })
  // What led nowhere is forgotten: the talk goes on where it was.
  if (isEmpty(found)) return found
  const { offers, shops, products, services, posts } = found
  const cards = [thingsOf('products', products), thingsOf('shops', shops), thingsOf('services', services), thingsOf('posts', posts)]
  remember(conversation, {
    search,
    shown: cards.find(({ length }) => length) ?? conversation.shown,
    seen: [...more ? conversation.seen : [], ...cards.flat(), ...thingsOf('coupons', offers)],
    focus: undefined,
    fact: undefined,
  })
  return found
}

const thingsOf = (list: Thing['list'], rows: readonly { id: number }[] = []): Thing[] => rows.map(({ id }) => ({ list, id }))
